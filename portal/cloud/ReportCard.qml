// A run's gains as a poster.
import QtQuick
import portal

PictureBox {
    id: card

    required property var logic

    name: "play_games/bg_cloud_game_battle_report"

    PictureBox {
        anchors.bottom: parent.bottom
        width: parent.width
        height: width * 0.48
        radius: card.radius
        name: "play_games/icon_bg_cloud_game_battle_report_foreground"
    }

    SkinImage {
        anchors.horizontalCenter: parent.horizontalCenter
        width: parent.width * 0.783
        height: parent.height * 0.2
        fit: "contain"
        name: "play_games/icon_bg_cloud_game_battle_report_title"
    }

    PictureBox {
        id: time

        anchors.horizontalCenter: parent.horizontalCenter
        y: parent.height * 0.217
        width: parent.width * 0.918
        height: parent.height * 0.052
        name: "play_games/bg_cloud_game_battle_report_center_top"

        AppText {
            objectName: "playedTime"
            anchors.centerIn: parent
            text: card.logic.played
            color: "#FFEB8A"
            font.pixelSize: Math.max(9, card.width / 30)
        }
    }

    PictureBox {
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.top: time.bottom
        width: parent.width * 0.918
        height: parent.height * 0.6
        name: "play_games/bg_cloud_game_battle_report_center_bottom"

        Column {
            anchors.horizontalCenter: parent.horizontalCenter
            y: card.height * 0.056
            spacing: card.height * 0.022

            Repeater {
                model: ["map", "kill", "level", "coin", "goods"]

                PictureBox {
                    id: line

                    required property int index
                    required property string modelData

                    width: card.width * 0.665
                    height: card.height * 0.076
                    name: "play_games/icon_cloud_game_battle_report_" + modelData

                    AppText {
                        objectName: "gain" + line.index
                        x: card.width * 0.23
                        width: parent.width - x - card.width * 0.04
                        anchors.verticalCenter: parent.verticalCenter
                        text: card.logic.lines[line.index] || ""
                        color: "#A80100"
                        font.pixelSize: Math.max(8, card.width / 26)
                        font.bold: true
                        lines: 1.1
                        wrapMode: Text.Wrap
                        maximumLineCount: 2
                        elide: Text.ElideRight
                    }
                }
            }
        }
    }
}
