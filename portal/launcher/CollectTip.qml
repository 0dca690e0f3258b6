// The offer to follow a game, and the tick that ends such offers.
import QtQuick
import portal

Column {
    id: tip

    required property var logic

    spacing: 14

    AppText {
        objectName: "message"
        width: parent.width
        text: "游戏信息是动态展示的，建议您添加到关注，方便下次游戏"
        color: Theme.dialogText
        font.pixelSize: 15
        lines: 1.5
        wrapMode: Text.Wrap
    }

    Item {
        width: parent.width
        height: 24

        SkinImage {
            id: tick

            anchors.verticalCenter: parent.verticalCenter
            width: 18
            height: 18
            name: tip.logic.silent ? "checkbox_selected" : "checkbox"
        }

        AppText {
            anchors.left: tick.right
            anchors.leftMargin: 8
            anchors.verticalCenter: parent.verticalCenter
            text: "不再提醒"
            color: Theme.dialogText
        }

        TapArea {
            objectName: "silent"
            onTapped: tip.logic.silent = !tip.logic.silent
        }
    }
}
