// What a buyer should know: lines that fold out.
import QtQuick
import portal

Rectangle {
    id: card

    required property var service // a ServiceEntryList

    implicitHeight: rows.height
    radius: 8
    color: Theme.card

    Column {
        id: rows

        width: parent.width

        AppText {
            leftPadding: 12
            topPadding: 14
            bottomPadding: 6
            text: card.service.noticeTitle || ""
            color: Theme.title
            font.pixelSize: 16
            font.weight: Font.DemiBold
        }

        Repeater {
            model: card.service.notice || []

            Column {
                id: entry

                required property int index
                required property var modelData
                property bool open: false

                width: rows.width

                Rectangle {
                    visible: entry.index > 0
                    x: 12
                    width: parent.width - 24
                    height: 1
                    color: Theme.divider
                }

                Item {
                    width: parent.width
                    height: 66

                    SkinImage {
                        x: 12
                        anchors.verticalCenter: parent.verticalCenter
                        width: 32
                        height: 32
                        name: entry.modelData.icon
                    }

                    Column {
                        x: 56
                        anchors.verticalCenter: parent.verticalCenter
                        spacing: 6

                        AppText {
                            text: entry.modelData.title || ""
                        }

                        AppText {
                            text: entry.modelData.subTitle || ""
                            color: "#979797"
                            font.pixelSize: 12
                        }
                    }

                    SkinImage {
                        anchors.right: parent.right
                        anchors.rightMargin: 12
                        anchors.verticalCenter: parent.verticalCenter
                        width: 16
                        height: 16
                        name: entry.open ? "arrow_up" : "arrow_down"
                    }

                    TapArea {
                        objectName: "service" + entry.index
                        once: true
                        onTapped: entry.open = !entry.open
                    }
                }

                AppText {
                    visible: entry.open
                    x: 12
                    width: parent.width - 24
                    bottomPadding: 14
                    text: entry.modelData.description || ""
                    lines: 1.5
                    font.pixelSize: 12
                    wrapMode: Text.Wrap
                }
            }
        }
    }
}
