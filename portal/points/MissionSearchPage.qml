import QtQuick
import portal

Rectangle {
    id: page

    required property var logic
    readonly property bool searching: logic.keyword !== ""

    color: Theme.page

    Item {
        id: bar

        width: parent.width
        height: 91

        IconButton {
            objectName: "back"
            x: 12
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 11
            width: 28
            height: 28
            name: "back"
            onTapped: page.logic.close()
        }

        Rectangle {
            x: 48
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 8
            width: parent.width - 64
            height: 36
            radius: 18
            color: Theme.card
            border.width: 1
            border.color: "#FCA000"

            InputField {
                id: words

                objectName: "wordsText"
                x: 14
                width: parent.width - 58
                height: parent.height
                visible: page.logic.label === ""
                hint: "游戏名称/区服名称"
                limit: 10
                font.pixelSize: 14
                clears: true
                onEdited: page.logic.type(text)
                onAccepted: page.logic.submit()
                Component.onCompleted: forceActiveFocus()
            }

            LabelChip {
                x: 10
                anchors.verticalCenter: parent.verticalCenter
                visible: page.logic.label !== ""
                height: 24
                text: page.logic.label

                IconButton {
                    objectName: "clearLabel"
                    anchors.left: parent.right
                    anchors.leftMargin: 8
                    anchors.verticalCenter: parent.verticalCenter
                    width: 18
                    height: 18
                    name: "input_clear"
                    onTapped: {
                        words.text = "";
                        page.logic.clear();
                        words.forceActiveFocus();
                    }
                }
            }

            Rectangle {
                anchors.right: find.left
                anchors.rightMargin: 10
                anchors.verticalCenter: parent.verticalCenter
                width: 1
                height: 16
                color: Theme.border
            }

            IconButton {
                id: find

                objectName: "submit"
                anchors.right: parent.right
                anchors.rightMargin: 12
                anchors.verticalCenter: parent.verticalCenter
                width: 18
                height: 18
                name: "mission_lobby/mission_appbar_search"
                onTapped: {
                    App.dropFocus(); // letters that are still being composed count
                    page.logic.submit();
                }
            }
        }
    }

    Column {
        x: 20
        y: bar.height + 16
        width: parent.width - 40
        visible: !page.searching
        spacing: 14

        Item {
            visible: page.logic.history.length > 0
            width: parent.width
            height: 20

            AppText {
                text: "历史搜索"
                color: Theme.title
                font.bold: true
            }

            IconButton {
                objectName: "forget"
                anchors.right: parent.right
                width: 18
                height: 18
                name: "comment_delete"
                onTapped: page.logic.askToForget()
            }
        }

        Chips {
            objectName: "past"
            visible: page.logic.history.length > 0
            words: page.logic.history.length > 0 ? page.logic.shownHistory(page.width) : []
            onChosen: index => {
                words.text = page.logic.history[index];
                page.logic.type(words.text);
            }
        }

        AppText {
            visible: page.logic.labels.length > 0
            text: "热门标签"
            color: Theme.title
            font.bold: true
        }

        Chips {
            objectName: "label"
            words: page.logic.labels.map(label => label.labelTypeName)
            onChosen: index => page.logic.chooseLabel(index)
        }
    }

    ListBody {
        anchors.fill: parent
        anchors.topMargin: bar.height + 8
        visible: page.searching
        logic: page.logic
        emptyText: "没有找到符合条件的任务，请重新搜索"

        delegate: MissionCard {
            keyword: page.logic.keyword
            onTapped: page.logic.show(index)
        }
    }

    component Chips: Flow {
        id: chips

        property var words

        signal chosen(int index)

        width: parent.width
        spacing: 8

        Repeater {
            model: chips.words

            LabelChip {
                required property int index
                required property string modelData

                objectName: chips.objectName + index
                text: modelData

                TapArea {
                    onTapped: chips.chosen(parent.index)
                }
            }
        }
    }
}
