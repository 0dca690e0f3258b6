// One advertised server of a game. The head has no colour until the page is scrolled.
import QtQuick
import portal

Rectangle {
    id: page

    required property var logic
    readonly property real statusBar: 47
    readonly property real scrolled: Math.max(0, Math.min(1, scroll.contentY / 80))

    color: Theme.page

    Flickable {
        id: scroll

        objectName: "intro"
        anchors.fill: parent
        anchors.topMargin: page.statusBar
        anchors.bottomMargin: actions.height
        contentHeight: content.height + 16
        boundsBehavior: Flickable.StopAtBounds
        interactive: contentHeight > height

        Column {
            id: content

            width: scroll.width
            spacing: 14

            Pager {
                width: parent.width
                height: entries.length > 0 ? width * 9 / 16 : 40 // room for the way back
                dots: true
                duration: 300
                entries: page.logic.pictures

                delegate: NetImage {
                    required property string modelData

                    width: page.width
                    height: width * 9 / 16
                    url: modelData
                }
            }

            Item { // who it is
                x: 16
                width: parent.width - 32
                height: Math.max(64, names.height)

                SkinImage {
                    id: icon

                    width: 64
                    height: 64
                    name: page.logic.icon
                }

                Column {
                    id: names

                    anchors.left: icon.right
                    anchors.leftMargin: 10
                    anchors.right: follow.left
                    anchors.rightMargin: 10
                    spacing: 5

                    Row {
                        width: parent.width
                        spacing: 4

                        NetImage {
                            visible: url !== ""
                            width: visible ? 20 : 0
                            height: 20
                            fit: "contain"
                            placeholder: "transparent"
                            url: page.logic.infoTag
                        }

                        AppText {
                            objectName: "gameName"
                            width: names.width - (page.logic.infoTag !== "" ? 24 : 0)
                            text: page.logic.name
                            color: Theme.title
                            font.pixelSize: 17
                            font.bold: true
                            maximumLineCount: 2
                            wrapMode: Text.Wrap
                            elide: Text.ElideRight
                        }
                    }

                    Row {
                        visible: page.logic.tags.length > 0
                        spacing: 6

                        Repeater {
                            model: page.logic.tags

                            NetImage {
                                required property string modelData

                                width: 40
                                height: 16
                                fit: "contain"
                                placeholder: "transparent"
                                url: modelData
                            }
                        }
                    }

                    Item {
                        visible: page.logic.marks.length > 0
                        width: parent.width
                        height: 20

                        GameMarks {
                            height: parent.height
                            model: page.logic.marks
                            pictureHeight: 20
                        }

                        TapArea {
                            objectName: "marks"
                            onTapped: page.logic.explainMarks()
                        }
                    }
                }

                Column {
                    id: follow

                    anchors.right: parent.right
                    anchors.verticalCenter: parent.verticalCenter
                    width: 56
                    spacing: 4

                    AppText {
                        objectName: "followers"
                        anchors.horizontalCenter: parent.horizontalCenter
                        text: page.logic.followers
                        color: Theme.textSoft
                        font.pixelSize: 12
                    }

                    IconButton {
                        objectName: "follow"
                        width: 56
                        height: 24
                        throttle: 2000
                        name: page.logic.follow.followed ? "agent_detail_collected" : "agent_detail_not_collect"
                        onTapped: page.logic.follow.toggle()
                    }
                }
            }

            Rectangle {
                x: 16
                width: parent.width - 32
                height: 48
                radius: 10
                color: Theme.cardWarm

                AppText {
                    id: time

                    x: 14
                    anchors.verticalCenter: parent.verticalCenter
                    text: page.logic.openingTime
                    color: Theme.price
                    font.pixelSize: 15
                    font.bold: true
                }

                AppText {
                    anchors.left: time.right
                    anchors.leftMargin: 12
                    anchors.right: begin.left
                    anchors.rightMargin: 8
                    anchors.verticalCenter: parent.verticalCenter
                    text: page.logic.server
                    color: Theme.title
                    maximumLineCount: 2
                    wrapMode: Text.Wrap
                    elide: Text.ElideRight
                }

                SkinImage {
                    id: begin

                    anchors.right: parent.right
                    anchors.rightMargin: 12
                    anchors.verticalCenter: parent.verticalCenter
                    width: 28
                    height: 28
                    name: "agent_detail_start_game"
                }

                TapArea {
                    objectName: "startStrip"
                    onTapped: page.logic.start()
                }
            }

            Rectangle {
                visible: page.logic.gifts.length > 0
                x: 16
                width: parent.width - 32
                height: codes.y + codes.height + 14
                radius: 10
                color: Theme.card

                PictureBox {
                    id: giftHead

                    width: parent.width
                    height: width * 76 / 668
                    name: "agent_detail_gift_top"

                    Row {
                        anchors.centerIn: parent
                        spacing: 6

                        SkinImage {
                            anchors.verticalCenter: parent.verticalCenter
                            width: 20
                            height: 20
                            name: "agent_detail_gift_icon"
                        }

                        AppText {
                            anchors.verticalCenter: parent.verticalCenter
                            text: "福利礼包"
                            color: "#8A4B12"
                            font.pixelSize: 16
                            font.bold: true
                        }
                    }
                }

                GiftCodes {
                    id: codes

                    x: 14
                    anchors.top: giftHead.bottom
                    anchors.topMargin: 10
                    width: parent.width - 28
                    model: page.logic.gifts
                }
            }

            Rectangle {
                x: 16
                width: parent.width - 32
                height: 1
                color: Theme.divider
            }

            Column {
                x: 16
                spacing: 5

                AppText {
                    text: "游戏介绍"
                    color: Theme.title
                    font.pixelSize: 16
                    font.bold: true
                }

                Rectangle {
                    width: 24
                    height: 3
                    radius: 1.5
                    color: Theme.goldBottom
                }
            }

            Item { // four lines at first
                id: about

                property bool open: false

                x: 16
                width: parent.width - 32
                height: text.height + (toggle.visible ? toggle.height : 0)
                clip: true

                Behavior on height {
                    enabled: toggle.visible

                    NumberAnimation {
                        duration: 150
                    }
                }

                AppText {
                    id: text

                    objectName: "introduction"
                    width: parent.width
                    text: page.logic.introduction
                    lines: 1.6
                    wrapMode: Text.Wrap
                    maximumLineCount: about.open ? 10000 : 4
                    elide: Text.ElideRight
                }

                Item {
                    id: toggle

                    visible: about.open || text.truncated
                    anchors.bottom: parent.bottom
                    width: parent.width
                    height: 36

                    AppText {
                        anchors.centerIn: parent
                        text: about.open ? "收起" : "展开"
                        color: Theme.link
                    }

                    TapArea {
                        objectName: "unfold"
                        onTapped: about.open = !about.open
                    }
                }
            }
        }
    }

    Rectangle {
        width: parent.width
        height: page.statusBar
        color: "#000000"
    }

    Rectangle {
        width: parent.width
        height: 91
        color: Theme.titleBar
        opacity: page.scrolled

        AppText {
            anchors.horizontalCenter: parent.horizontalCenter
            y: page.statusBar + 10
            width: Math.min(implicitWidth, parent.width - 140)
            text: page.logic.title
            color: Theme.title
            font.pixelSize: 18
            elide: Text.ElideRight
        }
    }

    Rectangle {
        x: 16
        y: page.statusBar + 4
        width: 36
        height: 36
        radius: 18
        color: Qt.rgba(0, 0, 0, 0.5 * (1 - page.scrolled))

        IconButton {
            objectName: "back"
            anchors.centerIn: parent
            width: 20
            height: 32
            name: page.scrolled > 0.5 && !Theme.dark ? "version_detail_back_scroll" : "version_detail_back"
            onTapped: page.logic.close()
        }
    }

    Rectangle {
        id: actions

        anchors.bottom: parent.bottom
        width: parent.width
        height: 66
        color: Theme.bottomBar

        Rectangle {
            width: parent.width
            height: 1
            color: Theme.divider
        }

        Row {
            anchors.centerIn: parent
            spacing: 12

            GoldButton {
                objectName: "more"
                width: (page.width - 44) / 2
                height: 46
                fontSize: 18
                text: "查看更多"
                colors: Theme.dark ? ["#272727"] : ["#FFF4E1"]
                textColor: Theme.dark ? "#FFBF35" : "#B97A0A"
                borderColor: Theme.dark ? "#FFBF35" : "#F2D9A8"
                onTapped: page.logic.showAgent()
            }

            GoldButton {
                objectName: "start"
                width: (page.width - 44) / 2
                height: 46
                fontSize: 18
                text: "开始游戏"
                onTapped: page.logic.start()
            }
        }
    }
}
