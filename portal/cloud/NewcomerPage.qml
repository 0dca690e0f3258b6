import QtQuick
import portal

Page {
    id: page

    title: "新人体验卡"

    SkinImage {
        width: parent.width
        height: parent.height
        fit: "cover"
        name: "play_games/newcomer_experience_bg"
    }

    SkinImage {
        anchors.bottom: parent.bottom
        width: parent.width
        height: 116
        name: "play_games/newcomer_experience_bottom_bg"
    }

    Column {
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 70
        spacing: 10

        IconButton {
            objectName: "receive"
            anchors.horizontalCenter: parent.horizontalCenter
            width: 240
            height: 69
            name: "play_games/newcomer_experience_btn"
            onTapped: page.logic.receive()
        }

        TextButton {
            objectName: "decline"
            anchors.horizontalCenter: parent.horizontalCenter
            text: "我不需要"
            color: "#FFF3DE"
            font.underline: true
            onTapped: page.logic.close(false)
        }
    }
}
