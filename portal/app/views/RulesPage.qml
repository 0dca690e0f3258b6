// Rules as headings with a text and, where there is one, a picture each.
import QtQuick
import portal

Page {
    id: page

    property string notice
    property var sections: [] // [heading, text, picture, its height by its width]

    Flickable {
        anchors.fill: parent
        contentHeight: all.height + 30
        boundsBehavior: Flickable.StopAtBounds

        Column {
            id: all

            width: parent.width
            spacing: 8

            AppText {
                x: 16
                visible: text !== ""
                topPadding: 8
                text: page.notice
                color: Theme.hint
                font.pixelSize: 13
            }

            Repeater {
                model: page.sections

                Rectangle {
                    id: section

                    required property var modelData

                    width: all.width
                    height: text.height + 32
                    color: Theme.card

                    Column {
                        id: text

                        x: 16
                        y: 16
                        width: parent.width - 32
                        spacing: 8

                        AppText {
                            text: section.modelData[0]
                            color: Theme.title
                            font.pixelSize: 16
                            font.bold: true
                        }

                        AppText {
                            width: parent.width
                            text: section.modelData[1]
                            lines: 1.6
                            wrapMode: Text.Wrap
                        }

                        Loader {
                            width: parent.width
                            active: section.modelData.length > 2
                            sourceComponent: SkinImage {
                                height: width * section.modelData[3]
                                name: section.modelData[2]
                            }
                        }
                    }
                }
            }
        }
    }
}
