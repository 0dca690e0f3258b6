import QtQuick
import portal

Page {
    id: page

    title: "云设备升级规则说明"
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

                    required property var modelData

                    width: cards.width
                    height: sections.height + 24
                    color: Theme.card

                    Column {
                        id: sections

                        x: 16
                        y: 8
                        width: parent.width - 32

                        Repeater {
                            model: card.modelData.contents

                            Column {
                                id: section

                                required property var modelData

                                width: sections.width
                                topPadding: 8
                                spacing: 4

                                AppText {
                                    width: parent.width
                                    text: section.modelData.text
                                    lines: 1.5
                                    font.weight: Font.DemiBold
                                    wrapMode: Text.Wrap
                                }

                                Text {
                                    width: parent.width
                                    text: page.logic.paragraph(section.modelData.contents)
                                    textFormat: Text.StyledText
                                    color: Theme.textSoft
                                    font.pixelSize: 14
                                    lineHeight: 1.3
                                    wrapMode: Text.Wrap
                                }
                            }
                        }
                    }
                }
            }
        }
    }
}
