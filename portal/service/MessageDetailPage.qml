import QtQuick
import portal

Page {
    id: page

    readonly property var message: logic.message
    readonly property var pictures: message.screenshotList

    title: "消息详情"
    bar.showDivider: true
    loading: logic.status === PageLogic.Loading

    Flickable {
        anchors.fill: parent
        contentHeight: rows.height + 24
        boundsBehavior: Flickable.StopAtBounds

        Column {
            id: rows

            width: parent.width
            spacing: 4

            Card {
                AppText {
                    width: parent.width
                    text: page.message.title
                    color: Theme.title
                    font.pixelSize: 17
                    font.bold: true
                    wrapMode: Text.Wrap
                }

                AppText {
                    text: page.message.createTime
                    color: Theme.hint
                    font.pixelSize: 12
                }

                Rectangle {
                    width: parent.width
                    height: 1
                    color: Theme.divider
                }

                AppText {
                    objectName: "text"
                    width: parent.width
                    text: page.logic.isReply ? App.styled([[page.message.content]]) : App.styled(page.logic.notice.map(run => [run[0], run[1] ? Theme.price.toString() : ""]))
                    textFormat: Text.StyledText
                    lines: 1.7
                    wrapMode: Text.Wrap
                }

                Row {
                    visible: page.logic.isReply && page.message.collectHelp === 1
                    topPadding: 6
                    spacing: 40

                    Rating {
                        objectName: "helpful"
                        text: "有帮助"
                        value: 1
                        picture: "ic_message_yes"
                    }

                    Rating {
                        objectName: "unhelpful"
                        text: "没帮助"
                        value: 0
                        picture: "ic_message_no"
                    }
                }
            }

            Card {
                visible: page.logic.isReply

                AppText {
                    text: "意见反馈"
                    color: Theme.title
                    font.bold: true
                }

                AppText {
                    objectName: "feedback"
                    width: parent.width
                    text: page.message.detail
                    lines: 1.6
                    wrapMode: Text.Wrap
                }

                Row {
                    id: shots

                    visible: page.pictures.length > 0
                    spacing: 12

                    Repeater {
                        model: page.pictures.slice(0, 3)

                        NetImage {
                            id: shot

                            required property int index
                            required property string modelData

                            width: (shots.parent.width - 24) / 3
                            height: width
                            radius: 4
                            url: modelData

                            TapArea {
                                objectName: "shot" + shot.index
                                onTapped: page.logic.showPictures(shot.index)
                            }
                        }
                    }
                }
            }
        }
    }

    component Card: Rectangle {
        default property alias content: inside.data

        width: rows.width
        height: inside.height + 32
        color: Theme.card

        Column {
            id: inside

            x: 16
            y: 16
            width: parent.width - 32
            spacing: 10
        }
    }

    component Rating: Item {
        id: rating

        property string text
        property string picture
        property int value

        width: 72
        height: 24

        SkinImage {
            width: 22
            height: 22
            name: rating.picture + (page.logic.rating === rating.value ? "_selected" : "")
        }

        AppText {
            x: 28
            anchors.verticalCenter: parent.verticalCenter
            text: rating.text
            font.pixelSize: 13
        }

        TapArea {
            anchors.margins: -8
            throttle: 2000
            onTapped: page.logic.rate(rating.value)
        }
    }
}
