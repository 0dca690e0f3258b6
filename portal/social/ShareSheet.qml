import QtQuick
import portal

Sheet {
    id: sheet

    readonly property bool copied: logic.copied !== ""

    title: copied ? "链接已复制" : "分享至"

    IconButton {
        parent: sheet
        objectName: "close"
        anchors.right: parent.right
        anchors.rightMargin: 16
        y: 16
        width: 24
        height: 24
        name: "ic_share_close"
        onTapped: sheet.logic.close()
    }

    Row {
        anchors.horizontalCenter: parent.horizontalCenter
        visible: !sheet.copied && sheet.logic.status === PageLogic.Success
        height: 90
        spacing: 64

        Channel {
            objectName: "messenger"
            visible: sheet.logic.hasMessenger
            name: "ic_share_wechat_channel"
            label: "微信好友"
            onTapped: {
                sheet.logic.shareToWeChat();
                sheet.logic.close();
            }
        }

        Channel {
            objectName: "link"
            name: "ic_share_url_channel"
            label: "复制链接"
            onTapped: sheet.logic.copyLink(false)
        }
    }

    Column {
        width: parent.width
        visible: sheet.copied
        spacing: 20

        Rectangle {
            width: parent.width
            height: link.height + 24
            radius: 8
            color: Theme.sunken

            AppText {
                id: link

                objectName: "copied"
                x: 12
                y: 12
                width: parent.width - 24
                text: sheet.logic.copied
                color: Theme.textSoft
                lines: 1.5
                wrapMode: Text.WrapAnywhere
                maximumLineCount: 2
                elide: Text.ElideRight
            }
        }

        GoldButton {
            objectName: "invite"
            width: parent.width
            text: "立即邀请微信好友"
            onTapped: sheet.logic.openMessenger()
        }
    }

    component Channel: Column {
        id: channel

        property string name
        property string label

        signal tapped

        spacing: 8

        IconButton {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 52
            height: 52
            name: channel.name
            onTapped: channel.tapped()
        }

        AppText {
            text: channel.label
            color: Theme.textSoft
            font.pixelSize: 12
        }
    }
}
