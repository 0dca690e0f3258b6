import QtQuick
import portal

Page {
    id: page

    title: "常见问题"

    ListView {
        id: chat

        objectName: "chat"
        width: parent.width
        clip: true
        cacheBuffer: 0
        height: 0
        topMargin: 16
        bottomMargin: 16
        spacing: 12
        boundsBehavior: Flickable.StopAtBounds

        delegate: Item {
            id: row

            required property int index
            required property var model

            width: chat.width
            height: bubble.height

            Loader {
                x: row.model.left ? 12 : parent.width - 48
                width: 36
                height: 36
                sourceComponent: row.model.left ? service : user
            }

            Rectangle { // the bubble's arrow
                x: row.model.left ? 54 : parent.width - 62
                y: 13
                width: 9
                height: 9
                rotation: 45
                color: bubble.color
            }

            Rectangle {
                id: bubble

                x: row.model.left ? 58 : parent.width - 58 - width
                width: Math.min(row.width * 0.72, Math.max(words.implicitWidth, choices.implicitWidth) + 24)
                height: body.height + 18
                radius: 6
                color: row.model.left ? Theme.card : "#FFE9C2"

                Column {
                    id: body

                    x: 12
                    y: 9
                    width: parent.width - 24

                    LinkText {
                        id: words

                        objectName: "said" + row.index
                        visible: row.model.text !== ""
                        width: parent.width
                        words: row.model.text
                        link: row.model.link
                        copies: !row.model.toHuman
                        color: row.model.left ? Theme.text : "#4A3A20"
                        font.pixelSize: 13
                        lines: 1.5
                        onTapped: row.model.toHuman ? page.logic.open("/service_qq_screen") : page.logic.copyLink(row.model.link)
                    }

                    Column {
                        id: choices

                        topPadding: row.model.choices.length > 0 ? 4 : 0

                        Repeater {
                            model: row.model.choices

                            AppText {
                                id: choice

                                required property int index
                                required property string modelData

                                height: 30
                                width: Math.min(implicitWidth, row.width * 0.72 - 24)
                                verticalAlignment: Text.AlignVCenter
                                text: "· " + modelData
                                color: Theme.price
                                font.pixelSize: 13
                                elide: Text.ElideRight

                                TapArea {
                                    objectName: "choice" + row.index + "." + choice.index
                                    onTapped: page.logic.ask(row.index, choice.index)
                                }
                            }
                        }
                    }
                }
            }

            Loader {
                anchors.left: bubble.right
                anchors.leftMargin: 8
                anchors.bottom: bubble.bottom
                active: row.model.rating >= 0
                sourceComponent: Column {
                    spacing: 8

                    SelectableIconButton {
                        objectName: "helpful" + row.index
                        visible: row.model.rating !== 2
                        width: 28
                        height: 28
                        icon: "question_have_help_icon"
                        selectedIcon: "question_have_help_select_icon"
                        selected: row.model.rating === 1
                        onTapped: page.logic.rate(row.index, true)
                    }

                    SelectableIconButton {
                        objectName: "unhelpful" + row.index
                        visible: row.model.rating !== 1
                        width: 28
                        height: 28
                        icon: "question_no_have_help_icon"
                        selectedIcon: "question_no_have_help_select_icon"
                        selected: row.model.rating === 2
                        onTapped: page.logic.rate(row.index, false)
                    }
                }
            }
        }
    }

    Component {
        id: service

        SkinImage {
            name: "customer_heard_image"
        }
    }

    Component {
        id: user

        NetImage {
            radius: 6
            placeholder: "head"
            error: "head"
            url: User.headImg
        }
    }

    NextFrame {
        id: frame

        onPassedChanged: {
            chat.model = page.logic.rows;
            chat.positionViewAtEnd();
            chat.height = Qt.binding(() => chat.parent.height - bar.height);
            chat.positionViewAtEnd();
        }
    }

    Connections {
        function onGrown(jumps) {
            const from = chat.contentY;
            move.stop();
            chat.positionViewAtEnd();
            if (jumps || chat.contentY <= from)
                return;
            move.from = from;
            move.to = chat.contentY;
            move.start();
        }

        target: page.logic
    }

    NumberAnimation {
        id: move

        target: chat
        property: "contentY"
        duration: 250
        easing.type: Easing.OutCubic
    }

    ListView {
        id: bar

        anchors.bottom: parent.bottom
        width: parent.width
        height: 64
        leftMargin: 16
        rightMargin: 16
        spacing: 8
        orientation: ListView.Horizontal
        boundsBehavior: Flickable.StopAtBounds
        model: ["账户安全", "充值问题", "游戏问题", "其他问题"]
        header: AppText {
            height: 50
            rightPadding: 10
            verticalAlignment: Text.AlignVCenter
            text: "猜你想问"
            color: Theme.hint
            font.pixelSize: 12
        }

        delegate: Item {
            id: category

            required property int index
            required property string modelData

            width: chip.width
            height: 50

            LabelChip {
                id: chip

                objectName: "category" + category.index
                anchors.verticalCenter: parent.verticalCenter
                fontSize: 12
                text: category.modelData

                TapArea {
                    onTapped: page.logic.askCategory(category.index + 1)
                }
            }
        }
    }
}
