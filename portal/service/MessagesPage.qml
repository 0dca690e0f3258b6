import QtQuick
import portal

Page {
    id: page

    title: "消息"
    bar.showDivider: true
    bar.ownBack: true
    bar.onBackTapped: logic.leave()
    trailing: IconButton {
        objectName: "markAll"
        width: 22
        height: 22
        name: "ic_message_clear"
        onTapped: page.logic.markAllRead()
    }

    ListBody {
        id: list

        anchors.fill: parent
        logic: page.logic
        emptyText: "您还没有收到任何消息通知哦~"

        delegate: Column {
            id: row

            required property int index
            required property var model

            width: list.width

            AppText {
                visible: row.model.first
                width: parent.width
                height: 36
                horizontalAlignment: Text.AlignHCenter
                verticalAlignment: Text.AlignVCenter
                text: row.model.message.createTime
                color: Theme.hint
                font.pixelSize: 12
            }

            Item {
                width: parent.width
                height: card.height + 12

                Rectangle {
                    id: card

                    x: 16
                    width: parent.width - 32
                    height: body.height + 24
                    radius: 8
                    color: Theme.card

                    TapArea {
                        objectName: "message" + row.index
                        onTapped: page.logic.show(row.index)
                    }

                    Column {
                        id: body

                        x: 14
                        y: 12
                        width: parent.width - 28
                        spacing: 10

                        Item {
                            width: parent.width
                            height: 24

                            SkinImage {
                                width: 24
                                height: 24
                                name: row.model.icon
                            }

                            Rectangle {
                                objectName: "unread" + row.index
                                visible: row.model.unread
                                x: 20
                                width: 7
                                height: 7
                                radius: 3.5
                                color: "#F65240"
                            }

                            AppText {
                                x: 34
                                anchors.verticalCenter: parent.verticalCenter
                                text: row.model.caption
                                color: Theme.hint
                                font.pixelSize: 12
                            }
                        }

                        AppText {
                            width: parent.width
                            horizontalAlignment: Text.AlignHCenter
                            text: row.model.message.title
                            color: Theme.title
                            font.pixelSize: 16
                            font.bold: true
                            elide: Text.ElideRight
                        }

                        AppText {
                            objectName: "content" + row.index
                            width: parent.width
                            text: App.styled(row.model.pieces.map((piece, at) => [piece, row.model.labelled && row.model.pieces.length === 4 && at % 2 === 0 ? Theme.link.toString() : ""]))
                            textFormat: Text.StyledText
                            color: Theme.textSoft
                            font.pixelSize: 13
                            lines: 1.5
                            wrapMode: Text.Wrap
                            maximumLineCount: row.model.labelled ? 20 : 2
                            elide: row.model.labelled ? Text.ElideNone : Text.ElideRight
                        }

                        Rectangle {
                            width: parent.width
                            height: 0.5
                            color: Theme.divider
                        }

                        Item {
                            width: parent.width
                            height: 18

                            AppText {
                                anchors.verticalCenter: parent.verticalCenter
                                text: row.model.action
                                font.pixelSize: 13
                            }

                            SkinImage {
                                anchors.right: parent.right
                                anchors.verticalCenter: parent.verticalCenter
                                width: 14
                                height: 14
                                name: "row_arrow"
                            }
                        }
                    }
                }
            }
        }
    }
}
