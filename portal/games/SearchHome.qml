// What was searched before, what others search for, and the rankings.
import QtQuick
import portal

Flickable {
    id: home

    required property var logic

    contentHeight: content.height + 24
    boundsBehavior: Flickable.StopAtBounds
    clip: true

    component Heading: Item {
        property string icon
        property string text

        width: parent ? parent.width : 0
        height: 24

        SkinImage {
            id: sign

            anchors.verticalCenter: parent.verticalCenter
            width: 18
            height: 18
            name: parent.icon
        }

        AppText {
            anchors.left: sign.right
            anchors.leftMargin: 6
            anchors.verticalCenter: parent.verticalCenter
            text: parent.text
            color: Theme.title
            font.pixelSize: 16
            font.bold: true
        }
    }

    Column {
        id: content

        x: 16
        y: 12
        width: home.width - 32
        spacing: 12

        Heading {
            visible: home.logic.history.length > 0
            icon: "search_history_icon"
            text: "历史搜索"

            IconButton {
                objectName: "forget"
                anchors.right: parent.right
                anchors.verticalCenter: parent.verticalCenter
                width: 18
                height: 18
                name: "search_delete_history"
                onTapped: home.logic.askToForget()
            }
        }

        Item { // two rows at most
            visible: home.logic.history.length > 0
            width: parent.width
            height: Math.min(words.implicitHeight, 68)
            clip: true

            Flow {
                id: words

                width: parent.width
                spacing: 8

                Repeater {
                    model: home.logic.history

                    LabelChip {
                        id: word

                        required property int index
                        required property string modelData

                        height: 30
                        text: modelData

                        TapArea {
                            objectName: "history" + word.index
                            onTapped: home.logic.search(word.modelData)
                        }
                    }
                }
            }
        }

        Heading {
            icon: "search_hot_icon"
            text: "热门搜索"
        }

        Flow {
            width: parent.width
            spacing: 8

            Repeater {
                model: home.logic.labels

                LabelChip {
                    id: label

                    required property int index
                    required property var modelData

                    height: 30
                    text: modelData.text
                    textColor: modelData.bright ? Theme.price : Theme.text
                    border.color: modelData.bright ? Theme.goldBottom : "transparent"

                    TapArea {
                        objectName: "label" + label.index
                        onTapped: home.logic.searchLabel(label.modelData.text)
                    }
                }
            }
        }

        ListView {
            id: boards

            x: -16
            width: home.width
            height: count > 0 ? 474 : 0
            leftMargin: 16
            rightMargin: 16
            spacing: 10
            orientation: ListView.Horizontal
            boundsBehavior: Flickable.StopAtBounds
            model: home.logic.boards

            delegate: RankingBoard {
                required property int index
                required property var modelData

                board: modelData
                onChosen: entry => home.logic.startFromBoard(index, entry)
            }
        }
    }
}
