import QtQuick
import portal

Rectangle {
    id: page

    required property var logic

    color: "#1F6F78"

    SkinImage {
        anchors.fill: parent
        name: "invite/invite_share_img_bg"
    }

    ListView {
        id: cards

        readonly property real card: width * 0.76

        objectName: "cards"
        y: parent.height * 0.16
        width: parent.width
        height: parent.height * 0.624
        orientation: ListView.Horizontal
        snapMode: ListView.SnapOneItem
        highlightRangeMode: ListView.StrictlyEnforceRange
        preferredHighlightBegin: (width - card) / 2
        preferredHighlightEnd: preferredHighlightBegin + card
        highlightMoveDuration: 300
        cacheBuffer: 10000
        boundsBehavior: Flickable.StopAtBounds
        model: 3

        delegate: Item {
            id: frame

            required property int index
            readonly property Item picture: card

            width: cards.card
            height: cards.height
            scale: ListView.isCurrentItem ? 1 : 0.8

            Behavior on scale {
                NumberAnimation {
                    duration: 300
                }
            }

            Rectangle {
                id: card

                objectName: "card" + frame.index
                anchors.fill: parent
                radius: 16
                color: "#FFFFFF"

                PictureBox {
                    width: parent.width
                    height: parent.height * 0.81
                    radius: 16
                    fit: "cover"
                    name: "invite/invite_share_img_type_" + (frame.index + 1) + "_bg"
                }

                Item {
                    y: parent.height * 0.81
                    width: parent.width
                    height: parent.height * 0.19

                    SkinImage {
                        x: 14
                        anchors.verticalCenter: parent.verticalCenter
                        width: 39
                        height: 39
                        name: "invite/invite_share_img_default_icon"
                    }

                    PhotoView {
                        x: 14
                        anchors.verticalCenter: parent.verticalCenter
                        width: 39
                        height: 39
                        photo: page.logic.icon
                    }

                    Column {
                        x: 61
                        anchors.verticalCenter: parent.verticalCenter
                        width: parent.width - 61 - 84
                        spacing: 3

                        AppText {
                            width: parent.width
                            text: page.logic.user
                            color: "#333333"
                            font.pixelSize: 16
                            font.weight: Font.DemiBold
                            elide: Text.ElideRight
                        }

                        AppText {
                            width: parent.width
                            text: "我的邀请码: " + page.logic.code
                            color: "#B07A2C"
                            font.pixelSize: 14
                            font.weight: Font.DemiBold
                            fontSizeMode: Text.HorizontalFit // a cut code is worth nothing
                            minimumPixelSize: 9
                        }

                        AppText {
                            width: parent.width
                            text: "我的-任务赚金-邀请好友-填写邀请码"
                            color: "#777777"
                            font.pixelSize: 8
                            elide: Text.ElideRight
                        }
                    }

                    NetImage { // three times as fine as it is shown, for the saved picture
                        anchors.right: parent.right
                        anchors.rightMargin: 12 - width / 3
                        anchors.verticalCenter: parent.verticalCenter
                        width: 192
                        height: 192
                        scale: 1 / 3
                        fit: "fill"
                        placeholder: "transparent"
                        error: "transparent"
                        url: page.logic.qrCode
                    }
                }
            }
        }
    }

    IconButton {
        objectName: "closeCards"
        anchors.right: parent.right
        anchors.rightMargin: 25
        y: 44
        width: 28
        height: 28
        name: "invite/invite_share_img_close_icon"
        onTapped: page.logic.close()
    }

    GoldButton {
        objectName: "saveCard"
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.bottom: parent.bottom
        anchors.bottomMargin: parent.height * 0.123
        width: parent.width * 0.76
        height: 40
        text: "保存图片"
        onTapped: page.logic.save(cards.currentItem.picture)
    }
}
