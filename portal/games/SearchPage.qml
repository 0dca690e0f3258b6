// A search field over what was searched before, suggestions, or what was found.
import QtQuick
import portal

Rectangle {
    id: page

    required property var logic

    color: Theme.page

    Item {
        id: bar

        width: parent.width
        height: 91

        IconButton {
            objectName: "back"
            x: 10
            anchors.verticalCenter: box.verticalCenter
            width: 28
            height: 28
            name: "back"
            once: true
            onTapped: page.logic.back()
        }

        Rectangle {
            id: box

            x: 46
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 8
            width: parent.width - x - 12
            height: 38
            radius: 8
            color: Theme.card
            border.color: field.activeFocus ? Theme.goldBottom : Theme.border

            InputField {
                id: field

                objectName: "searchText"
                x: 10
                width: button.x - x - 30
                height: parent.height
                visible: page.logic.label === ""
                hint: page.logic.placeholder
                limit: 10
                onEdited: page.logic.edit(text)
                onAccepted: page.logic.search(text)

                Connections {
                    function onChanged() {
                        if (field.text !== page.logic.word)
                            field.text = page.logic.word;
                    }

                    target: page.logic
                }
            }

            LabelChip {
                objectName: "searchedLabel"
                visible: text !== ""
                x: 8
                anchors.verticalCenter: parent.verticalCenter
                height: 24
                inset: 8
                text: page.logic.label
            }

            IconButton {
                objectName: "clear"
                visible: page.logic.label !== "" || page.logic.word !== ""
                anchors.right: button.left
                anchors.rightMargin: 6
                anchors.verticalCenter: parent.verticalCenter
                width: 18
                height: 18
                name: "input_clear"
                onTapped: {
                    page.logic.clear();
                    field.forceActiveFocus();
                }
            }

            TextButton {
                id: button

                objectName: "submit"
                anchors.right: parent.right
                anchors.verticalCenter: parent.verticalCenter
                text: "搜索"
                color: Theme.link
                font.pixelSize: 15
                onTapped: {
                    App.dropFocus();
                    page.logic.submit();
                }
            }
        }
    }

    Loader {
        anchors.fill: parent
        anchors.topMargin: bar.height
        visible: !page.logic.busy
        sourceComponent: page.logic.atHome ? home : page.logic.suggests ? suggestions : results
    }

    LoadingOverlay {
        anchors.topMargin: bar.height
        loading: page.logic.busy
        text: "请稍后..."
    }

    Component {
        id: home

        SearchHome {
            logic: page.logic
        }
    }

    Component {
        id: suggestions

        ListView {
            id: list

            objectName: "suggestions"
            model: page.logic.suggestions
            boundsBehavior: Flickable.StopAtBounds
            clip: true

            delegate: Item {
                id: row

                required property int index
                required property var model

                width: list.width
                height: 46

                SkinImage {
                    x: 16
                    anchors.verticalCenter: parent.verticalCenter
                    width: 18
                    height: 18
                    name: "search_keyword"
                }

                Text {
                    x: 42
                    anchors.verticalCenter: parent.verticalCenter
                    width: parent.width - x - 60
                    text: App.styled([[row.model.before], [row.model.word, String(Theme.link)], [row.model.after]])
                    textFormat: Text.StyledText
                    color: Theme.title
                    font.pixelSize: 15
                    elide: Text.ElideRight
                }

                AppText {
                    anchors.right: parent.right
                    anchors.rightMargin: 16
                    anchors.verticalCenter: parent.verticalCenter
                    text: row.model.group
                    color: Theme.hint
                    font.pixelSize: 12
                }

                Rectangle {
                    anchors.bottom: parent.bottom
                    x: 16
                    width: parent.width - 32
                    height: 1
                    color: Theme.divider
                }

                TapArea {
                    objectName: "suggestion" + row.index
                    onTapped: {
                        App.dropFocus();
                        page.logic.pick(row.index);
                    }
                }
            }
        }
    }

    Component {
        id: results

        SearchResults {
            logic: page.logic
        }
    }
}
