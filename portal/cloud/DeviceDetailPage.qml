import QtQuick
import portal

Page {
    id: page

    readonly property var device: logic.device

    title: device.spaceName || ""
    loading: logic.status === PageLogic.Loading
    trailing: TextButton {
        objectName: "history"
        text: "历史记录"
        color: Theme.hint
        inset: 4
        onTapped: page.logic.openHistory()
    }

    LoadFailed {
        anchors.centerIn: parent
        logic: page.logic
    }

    Item {
        anchors.fill: parent
        anchors.margins: 12
        visible: page.logic.status === PageLogic.Success

        Card {
            id: time

            height: 44

            AppText {
                id: timeLabel

                x: 12
                anchors.verticalCenter: parent.verticalCenter
                text: "剩余时长："
                font.bold: true
            }

            AppText {
                objectName: "timeLeft"
                anchors.left: timeLabel.right
                anchors.verticalCenter: parent.verticalCenter
                text: page.logic.remaining
            }

            GoldButton {
                objectName: "renewDevice"
                anchors.right: parent.right
                anchors.rightMargin: 12
                anchors.verticalCenter: parent.verticalCenter
                visible: page.logic.offersRenewal
                width: 60
                height: 26
                fontSize: 13
                colors: ["#33FCA000"]
                textColor: Theme.link
                text: "续费"
                onTapped: page.logic.renew()
            }
        }

        Card {
            id: game

            anchors.top: time.bottom
            height: 92

            SkinImage {
                id: face

                x: 12
                anchors.verticalCenter: parent.verticalCenter
                width: 56
                height: 56
                name: page.logic.icon
            }

            Column {
                anchors.left: face.right
                anchors.leftMargin: 10
                anchors.right: badge.left
                anchors.rightMargin: 8
                anchors.verticalCenter: parent.verticalCenter
                spacing: 5

                AppText {
                    width: parent.width
                    text: page.device.roleName || ""
                    color: Theme.title
                    font.pixelSize: 16
                    font.bold: true
                    elide: Text.ElideRight
                }

                AppText {
                    width: parent.width
                    text: (page.device.gameName || "") + "｜" + (page.device.gameServerName || "")
                    color: Theme.hint
                    font.pixelSize: 12
                    elide: Text.ElideRight
                }

                AppText {
                    text: "挂机时长：" + page.logic.played
                    color: Theme.link
                    font.pixelSize: 12
                }
            }

            RunningRing {
                id: badge

                anchors.right: parent.right
                anchors.rightMargin: 12
                anchors.verticalCenter: parent.verticalCenter
                width: 46
                height: 46

                AppText {
                    anchors.centerIn: parent
                    text: "挂机中"
                    color: badge.color
                    font.pixelSize: 11
                    font.bold: true
                }
            }
        }

        Card {
            id: role

            anchors.top: game.bottom
            height: 44 + (page.logic.roleOpen ? facts.height + 12 : 0)
            clip: true

            Heading {
                objectName: "role"
                picture: "play_games/ic_cloud_hang_device_detail_role_info"
                text: "角色信息"
                onTapped: page.logic.roleOpen = !page.logic.roleOpen

                SkinImage {
                    anchors.right: parent.right
                    anchors.rightMargin: 12
                    anchors.verticalCenter: parent.verticalCenter
                    width: 16
                    height: 16
                    name: page.logic.roleOpen ? "arrow_up" : "arrow_down"
                }
            }

            Column {
                id: facts

                y: 44
                x: 12
                width: parent.width - 24
                visible: page.logic.roleOpen
                spacing: 8

                AppText {
                    visible: page.logic.attributes.length === 0
                    anchors.horizontalCenter: parent.horizontalCenter
                    text: "暂无角色信息"
                    color: Theme.hint
                }

                Facts {
                    title: "基础属性"
                    entries: page.logic.attributes
                }

                Facts {
                    title: "货币"
                    entries: page.logic.attributes.length ? page.logic.currencies : []
                }
            }
        }

        Card {
            anchors.top: role.bottom
            anchors.bottom: parent.bottom

            Heading {
                id: news

                objectName: "news"
                picture: "play_games/ic_cloud_hang_device_detail_recent_news"
                text: "最新动态"
                throttle: 2000
                onTapped: page.logic.toggleOrder()

                Row {
                    x: 112
                    anchors.verticalCenter: parent.verticalCenter
                    visible: feed.count > 0
                    spacing: 4

                    AppText {
                        objectName: "order"
                        text: page.logic.ascending ? "正序" : "倒序"
                        color: Theme.hint
                        font.pixelSize: 12
                    }

                    SkinImage {
                        anchors.verticalCenter: parent.verticalCenter
                        width: 12
                        height: 12
                        rotation: page.logic.ascending ? 180 : 0
                        name: page.logic.turned ? "play_games/ic_cloud_hang_device_detail_recent_news_desc_light" : "play_games/ic_cloud_hang_device_detail_recent_news_desc_default"
                    }
                }

                Row {
                    anchors.right: parent.right
                    anchors.rightMargin: 12
                    anchors.verticalCenter: parent.verticalCenter
                    visible: page.logic.place !== ""
                    spacing: 4

                    SkinImage {
                        anchors.verticalCenter: parent.verticalCenter
                        width: 14
                        height: 14
                        name: "play_games/ic_cloud_hang_device_detail_map"
                    }

                    AppText {
                        objectName: "place"
                        text: page.logic.place
                        color: badge.color
                        font.pixelSize: 12
                    }
                }
            }

            EmptyView {
                anchors.centerIn: parent
                visible: feed.count === 0
                text: "暂无最新动态，请稍后查看"
            }

            ListView {
                id: feed

                objectName: "feed"
                anchors.fill: parent
                anchors.topMargin: 45
                anchors.leftMargin: 12
                anchors.rightMargin: 12
                clip: true
                readonly property bool ascending: page.logic.ascending

                model: page.logic.feed
                spacing: 6
                onContentYChanged: page.logic.offset = contentY - originY
                onAscendingChanged: positionViewAtBeginning()

                delegate: Text {
                    required property var model

                    width: feed.width - 8
                    textFormat: Text.StyledText
                    wrapMode: Text.Wrap
                    color: Theme.text
                    font.pixelSize: 12
                    text: App.styled([[model.time + " ", model.alert ? "#FF0000" : ""]]) + model.text
                }

                Rectangle { // shows where the list stands
                    anchors.right: parent.right
                    width: 3
                    radius: 1.5
                    y: parent.visibleArea.yPosition * parent.height
                    height: parent.visibleArea.heightRatio * parent.height
                    visible: parent.visibleArea.heightRatio < 1
                    color: Theme.border
                }
            }
        }
    }

    component Card: Rectangle {
        anchors.topMargin: 10
        width: parent.width
        radius: 8
        color: Theme.card
    }

    component Heading: Item {
        id: heading

        property string picture
        property alias text: label.text
        property alias throttle: area.throttle

        signal tapped

        width: parent.width
        height: 44

        SkinImage {
            x: 12
            anchors.verticalCenter: parent.verticalCenter
            width: 18
            height: 18
            name: heading.picture
        }

        AppText {
            id: label

            x: 36
            anchors.verticalCenter: parent.verticalCenter
            color: Theme.title
            font.pixelSize: 15
            font.bold: true
        }

        TapArea {
            id: area

            onTapped: heading.tapped()
        }
    }

    component Facts: Column {
        id: facts

        property string title
        property var entries: []

        width: parent.width
        visible: entries.length > 0
        spacing: 6

        Row {
            spacing: 6

            Rectangle {
                anchors.verticalCenter: parent.verticalCenter
                width: 3
                height: 12
                color: Theme.loginGold
            }

            AppText {
                text: facts.title
                font.bold: true
                font.pixelSize: 13
            }
        }

        Grid {
            columns: 2
            rowSpacing: 4

            Repeater {
                model: facts.entries

                AppText {
                    required property var modelData

                    width: facts.width / 2
                    text: modelData[0] + modelData[1]
                    color: Theme.textSoft
                    font.pixelSize: 12
                    elide: Text.ElideRight
                }
            }
        }
    }
}
