// The device that is renewed or upgraded, with the time that it still has.
import QtQuick
import portal

Rectangle {
    id: header

    required property var device // {name, left, urgent}

    implicitHeight: 80
    color: Theme.card

    SkinImage {
        x: 16
        anchors.verticalCenter: parent.verticalCenter
        width: 40
        height: 30
        name: "play_games/icon_play_games_leisure"
    }

    Column {
        x: 68
        anchors.verticalCenter: parent.verticalCenter
        spacing: 6

        AppText {
            text: header.device.name || ""
            color: Theme.title
            font.pixelSize: 16
            font.bold: true
        }

        AppText {
            objectName: "timeLeft"
            text: "剩余时长：" + (header.device.left || "")
            color: header.device.urgent ? "#E02020" : Theme.hint
            font.pixelSize: 11
        }
    }
}
