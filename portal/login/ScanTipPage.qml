import QtQuick
import portal

Page {
    id: page

    title: "手机扫码登录PC客户端"

    Column {
        y: page.height * 0.197 - 60
        width: parent.width
        spacing: 10

        SkinImage {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 180
            height: 140
            name: "scan_tip_pc"
        }

        Item {
            width: 1
            height: 20
        }

        Repeater {
            model: ["你可以通过手机扫码登录岑霁游戏PC客户端，", "在电脑上畅玩岑霁游戏"]

            AppText {
                required property string modelData

                x: 16
                width: page.width - 32
                horizontalAlignment: Text.AlignHCenter
                text: modelData
                font.pixelSize: 16
                wrapMode: Text.Wrap
            }
        }

        Text {
            visible: page.logic.site !== ""
            anchors.horizontalCenter: parent.horizontalCenter
            width: page.width - 32
            horizontalAlignment: Text.AlignHCenter
            text: App.styled([["(请到官网"], [page.logic.site, Theme.link], ["下载最新岑霁PC客户端)"]])
            textFormat: Text.StyledText
            color: Theme.hint
            font.pixelSize: 14
            wrapMode: Text.Wrap
        }
    }

    GoldButton {
        objectName: "scan"
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.bottom: parent.bottom
        anchors.bottomMargin: page.height * 0.1
        width: Math.min(318, page.width - 32)
        height: 46
        text: "开始扫码"
        onTapped: page.logic.open("/scan_qrcode_screen")
    }
}
