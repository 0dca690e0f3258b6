import QtQuick
import portal

Page {
    id: page

    title: "分享"
    bar.color: "transparent"
    bar.titleColor: "#FFFFFF" // on a night sky in both modes
    bar.backIcon: "version_detail_back"
    color: "transparent"

    SkinImage {
        parent: page
        z: -1
        anchors.fill: parent
        fit: "cover"
        name: "loading_bg"
    }

    Column {
        anchors.horizontalCenter: parent.horizontalCenter
        y: 40
        visible: page.logic.status === PageLogic.Success
        spacing: 14

        SkinImage {
            anchors.horizontalCenter: parent.horizontalCenter
            visible: page.logic.showsSlogan
            width: 260
            height: 90
            name: "slogan"
        }

        Column {
            visible: page.logic.showsAccount
            spacing: 14

            AppText {
                anchors.horizontalCenter: parent.horizontalCenter
                text: "更多游戏资讯请关注微信公众号"
                color: "#FFFFFF"
            }

            SkinImage {
                anchors.horizontalCenter: parent.horizontalCenter
                width: 140
                height: 28
                name: "kwz_multi_wechat_name"
            }

            SkinImage {
                anchors.horizontalCenter: parent.horizontalCenter
                width: 190
                height: 190
                name: "kwz_multi_or_code"
            }
        }
    }

    Column {
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 72
        visible: page.logic.status === PageLogic.Success
        spacing: 16

        SkinImage {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 160
            height: 32
            name: "share_immediately"
        }

        SkinImage {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 20
            height: 20
            name: "down"
        }

        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            spacing: 56

            IconButton {
                objectName: "messenger"
                visible: page.logic.hasMessenger
                width: 60
                height: 60
                name: "wechat_share"
                onTapped: page.logic.shareToWeChat()
            }

            IconButton {
                objectName: "copy"
                width: 60
                height: 60
                name: "copylink"
                onTapped: page.logic.copyLink(true)
            }
        }
    }

    LoadingOverlay {
        loading: page.logic.status === PageLogic.Loading
        blocking: false
    }
}
