import QtQuick
import portal

Item {
    id: dialog

    required property var logic
    readonly property string gold: "#FFD65C"

    width: 295
    height: rows.height

    Rectangle { // so that the words stand out from the page
        y: -14
        width: parent.width
        height: picture.y
        radius: 16
        color: "#A6000000"
    }

    Column {
        id: rows

        width: parent.width
        spacing: 16

        AppText {
            objectName: "signedIn"
            anchors.horizontalCenter: parent.horizontalCenter
            text: App.styled([["已连续签到"], [" " + dialog.logic.days + " ", dialog.gold, true], ["天"]])
            textFormat: Text.StyledText
            color: "#FFFFFF"
            font.pixelSize: 20
        }

        AppText {
            anchors.horizontalCenter: parent.horizontalCenter
            text: "+" + dialog.logic.points + "积分"
            color: dialog.gold
            font.pixelSize: 24
            font.bold: true
        }

        SkinImage {
            id: picture

            anchors.horizontalCenter: parent.horizontalCenter
            width: 221
            height: 221
            name: "bonus_points/check_in_success"
        }

        IconButton {
            objectName: "closeSignedIn"
            anchors.horizontalCenter: parent.horizontalCenter
            width: 32
            height: 32
            name: "bonus_points/close_check_in_dialog"
            onTapped: dialog.logic.close()
        }
    }
}
