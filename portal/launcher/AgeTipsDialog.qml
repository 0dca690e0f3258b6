// The age rating of the game, and what is in it.
import QtQuick
import portal

Rectangle {
    id: dialog

    required property var logic

    implicitWidth: logic.boxWidth
    implicitHeight: logic.boxHeight
    radius: 12
    color: "#FFFFFF"
    clip: true

    SkinImage {
        id: head

        width: parent.width
        height: 48
        name: "age_tips_dialog_top_bg"

        AppText {
            anchors.centerIn: parent
            text: "适龄提示"
            color: "#3A2A14"
            font.pixelSize: 18
            font.bold: true
        }
    }

    ScrollBody {
        anchors.top: head.bottom
        anchors.topMargin: 12
        anchors.bottom: close.top
        anchors.bottomMargin: 8
        x: 18
        width: parent.width - 28
        thumbHeight: 40

        AppText {
            width: parent.width - 8
            text: dialog.logic.tips
            color: "#404040"
            font.pixelSize: 13
            lines: 1.6
            wrapMode: Text.Wrap
        }
    }

    IconButton {
        id: close

        objectName: "closeTips"
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 10
        width: 140
        height: 38
        name: "age_tips_dialog_close"
        onTapped: dialog.logic.close()
    }
}
