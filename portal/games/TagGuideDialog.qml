// What the marks behind the games' names mean, one line each.
import QtQuick
import portal

DialogCard {
    id: card

    required property var logic

    height: body.height + 40

    Column {
        id: body

        x: 20
        y: 20
        width: parent.width - 40
        spacing: 8

        AppText {
            anchors.horizontalCenter: parent.horizontalCenter
            text: "游戏标签说明"
            color: Theme.dialogTitle
            font.pixelSize: 16
            font.bold: true
            bottomPadding: 8
        }

        Repeater {
            model: card.logic.lines

            Rectangle {
                id: line

                required property var modelData
                readonly property real split: width * 138 / 520

                width: body.width
                height: Math.max(29, about.implicitHeight + 12)
                radius: 8
                color: "#F5F5F5"

                GameMarks {
                    x: (line.split - width) / 2
                    anchors.verticalCenter: parent.verticalCenter
                    model: line.modelData.mark.height > 0 ? [line.modelData.mark] : []
                    pictureHeight: 20
                }

                Rectangle {
                    x: line.split
                    y: 7
                    width: 1
                    height: parent.height - 14
                    color: "#CCCCCC"
                }

                AppText {
                    id: about

                    x: line.split + 10
                    anchors.verticalCenter: parent.verticalCenter
                    width: parent.width - x - 8
                    text: line.modelData.text
                    color: "#404040"
                    font.pixelSize: 12
                    wrapMode: Text.Wrap
                }
            }
        }

        Item {
            width: 1
            height: 4
        }

        GoldButton {
            objectName: "main"
            width: parent.width
            height: 40
            text: "我知道了"
            onTapped: card.logic.close()
        }
    }
}
