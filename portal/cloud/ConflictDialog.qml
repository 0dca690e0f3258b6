// One of the user's cloud devices plays on the server already.
import QtQuick
import portal

DialogCard {
    id: card

    required property var logic

    radius: 8
    height: body.height + 20

    Column {
        id: body

        y: 20
        width: parent.width

        AppText {
            width: parent.width
            text: "云挂机提示"
            color: Theme.dialogTitle
            font.pixelSize: 16
            font.bold: true
            horizontalAlignment: Text.AlignHCenter
        }

        AppText {
            objectName: "message"
            x: 20
            width: parent.width - 40
            topPadding: 12
            bottomPadding: 18
            text: "检测到当前游戏正在挂机中，可前往云挂机查看数据。"
            color: Theme.dialogTitle
            lines: 1.5
            wrapMode: Text.Wrap
            maximumLineCount: 3
            elide: Text.ElideRight
        }

        Repeater {
            model: [["look", "前往云挂机查看", 1], ["play", "终止云挂机并开玩", 2], ["ignore", "忽略", 0]]

            Item {
                id: row

                required property var modelData

                width: body.width
                height: 48

                Rectangle {
                    width: parent.width
                    height: 1
                    color: Theme.dialogLine
                }

                TextButton {
                    objectName: row.modelData[0]
                    anchors.fill: parent
                    text: row.modelData[1]
                    color: row.modelData[2] ? Theme.dialogGold : Theme.dialogLink
                    font.pixelSize: 16
                    onTapped: card.logic.close(row.modelData[2])
                }
            }
        }
    }
}
