import QtQuick
import portal

DialogCard {
    id: card

    required property var logic
    readonly property real longest: parent ? parent.height * 0.65 - 118 : 300

    radius: 8
    height: 118 + Math.min(longest, Math.max(96, rows.contentHeight))

    AppText {
        anchors.horizontalCenter: parent.horizontalCenter
        y: 20
        text: "请选择云设备启动"
        color: Theme.dialogTitle
        font.pixelSize: 18
    }

    Spinner {
        anchors.centerIn: parent
        width: 28
        height: 28
        visible: card.logic.status === PageLogic.Loading
        color: Theme.dialogLink
    }

    ListView {
        id: rows

        x: 16
        y: 57
        width: parent.width - 32
        height: parent.height - 118
        clip: true
        model: card.logic.rows

        delegate: Item {
            id: row

            required property int index
            required property var model
            readonly property bool chosen: index === card.logic.selected

            width: rows.width
            height: facts.height + 28

            Rectangle {
                width: parent.width
                height: parent.height - 8
                radius: 8
                color: row.chosen ? "#FFFFFF" : "#F6F6F6"
                border.color: row.chosen ? "#FCA000" : "#F6F6F6"

                Column {
                    id: facts

                    x: 12
                    y: 10
                    width: parent.width - 52
                    spacing: 3

                    AppText {
                        width: parent.width
                        text: row.model.name
                        color: Theme.dialogTitle
                        wrapMode: Text.Wrap
                        maximumLineCount: 2
                        elide: Text.ElideRight
                    }

                    Row {
                        AppText {
                            text: "剩余时长："
                            color: Theme.dialogLink
                        }

                        AppText {
                            objectName: "timeLeft"
                            text: row.model.remaining
                            color: row.model.endsSoon ? "#E02020" : Theme.dialogLink
                        }
                    }
                }

                SelectMark {
                    anchors.right: parent.right
                    anchors.rightMargin: 12
                    anchors.verticalCenter: parent.verticalCenter
                    width: 16
                    height: 16
                    selected: row.chosen
                }

                TapArea {
                    objectName: "device" + row.index
                    onTapped: card.logic.selected = row.index
                }
            }
        }
    }

    Rectangle {
        anchors.bottom: buttons.top
        width: parent.width
        height: 1
        color: Theme.dialogLine
    }

    Row {
        id: buttons

        anchors.bottom: parent.bottom
        height: 49

        TextButton {
            objectName: "later"
            width: card.width / 2
            height: parent.height
            text: "稍后再说"
            color: Theme.dialogTitle
            font.pixelSize: 16
            onTapped: card.logic.close()
        }

        TextButton {
            objectName: "startOnDevice"
            width: card.width / 2
            height: parent.height
            text: "启动"
            color: Theme.dialogGold
            font.pixelSize: 16
            onTapped: card.logic.choose()
        }
    }
}
