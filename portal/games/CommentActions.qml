import QtQuick
import portal

Rectangle {
    id: sheet

    required property var logic

    implicitWidth: parent ? parent.width : 0
    implicitHeight: rows.height + 16
    radius: 8
    color: Theme.card

    Rectangle { // square at the screen's edge
        anchors.bottom: parent.bottom
        width: parent.width
        height: 8
        color: parent.color
    }

    Column {
        id: rows

        width: parent.width

        Repeater {
            model: [["修改", "comment_edit"], ["删除", "comment_delete"], ["取消", ""]]

            Item {
                id: row

                required property int index
                required property var modelData

                width: rows.width
                height: index === 2 ? 60 : 50

                Rectangle { // a line between the actions, a bar above the way out
                    visible: row.index > 0
                    width: parent.width
                    height: row.index === 2 ? 8 : 1
                    color: row.index === 2 ? Theme.page : Theme.divider
                }

                Row {
                    anchors.horizontalCenter: parent.horizontalCenter
                    anchors.bottom: parent.bottom
                    height: 50
                    spacing: 8

                    SkinImage {
                        visible: row.index < 2
                        anchors.verticalCenter: parent.verticalCenter
                        width: 20
                        height: 20
                        name: row.modelData[1] || "comment_edit"
                    }

                    AppText {
                        anchors.verticalCenter: parent.verticalCenter
                        text: row.modelData[0]
                        font.pixelSize: 16
                    }
                }

                TapArea {
                    objectName: row.modelData[0]
                    onTapped: sheet.logic.close(row.index === 2 ? 0 : row.index + 1)
                }
            }
        }
    }
}
