// Questions that open to their answers.
import QtQuick
import portal

Page {
    id: page

    title: "使用教程"
    loading: logic.status === PageLogic.Loading

    Flickable {
        anchors.fill: parent
        contentHeight: cards.height + 16

        Column {
            id: cards

            y: 8
            width: parent.width
            spacing: 8

            Repeater {
                model: page.logic.cards

                Rectangle {
                    id: card

                    required property int index
                    required property var modelData
                    readonly property bool hasParts: modelData.children.length > 0
                    property bool open: false

                    width: cards.width
                    height: body.height
                    color: Theme.card

                    Column {
                        id: body

                        x: 16
                        width: parent.width - 32

                        Item {
                            width: parent.width
                            height: Math.max(48, question.implicitHeight + 28)

                            AppText {
                                id: question

                                anchors.verticalCenter: parent.verticalCenter
                                width: parent.width - 28
                                text: card.modelData.question
                                color: card.open ? Theme.link : Theme.text
                                font.pixelSize: 16
                                wrapMode: Text.Wrap
                            }

                            SkinImage {
                                anchors.right: parent.right
                                anchors.verticalCenter: parent.verticalCenter
                                width: 16
                                height: 16
                                name: card.open ? "arrow_up" : "arrow_down"
                            }

                            TapArea {
                                objectName: "question" + card.index
                                once: true
                                onTapped: card.open = !card.open
                            }
                        }

                        Rectangle {
                            visible: card.open
                            width: parent.width
                            height: 1
                            color: Theme.divider
                        }

                        Answer {
                            visible: card.open && !card.hasParts
                            topPadding: 14
                            bottomPadding: 14
                            text: page.logic.paragraph(card.modelData.answer)
                        }

                        Repeater {
                            model: card.open && card.hasParts ? card.modelData.children : []

                            Column {
                                id: part

                                required property var modelData

                                width: body.width
                                topPadding: 14
                                spacing: 4

                                AppText {
                                    width: parent.width
                                    text: part.modelData.question
                                    font.weight: Font.DemiBold
                                    wrapMode: Text.Wrap
                                }

                                Answer {
                                    visible: part.modelData.children.length === 0
                                    bottomPadding: 12
                                    text: page.logic.paragraph(part.modelData.answer)
                                }

                                Repeater {
                                    model: part.modelData.children

                                    Answer {
                                        required property var modelData

                                        text: page.logic.paragraph(modelData.answer, modelData.question)
                                    }
                                }
                            }
                        }
                    }
                }
            }
        }
    }

    component Answer: Text {
        width: parent ? parent.width : 0
        textFormat: Text.StyledText
        color: Theme.text
        font.pixelSize: 12
        lineHeight: 1.4
        wrapMode: Text.Wrap
    }
}
