// How hard, dear and long a version is, and where it opened lately.
import QtQuick
import portal

Column {
    id: info

    required property var logic
    readonly property var detail: logic.detail

    Column {
        visible: info.logic.showsLevels
        width: parent.width
        height: visible ? 158 : 0

        Item {
            width: parent.width
            height: 44

            Row {
                x: 16
                anchors.verticalCenter: parent.verticalCenter
                spacing: 6

                SkinImage {
                    width: 20
                    height: 20
                    name: "game_information"
                }

                AppText {
                    text: "游戏情报"
                    color: Theme.title
                    font.pixelSize: 16
                    font.bold: true
                }
            }
        }

        Repeater {
            model: [["上手难度", "简单", "困难", info.detail.versionBurst], ["氪金程度", "零充", "神豪", info.detail.versionWelfare], ["游戏周期", "短期", "长期", info.detail.versionExperience]]

            Item {
                id: level

                required property var modelData

                width: info.width
                height: 34

                AppText {
                    x: 16
                    anchors.verticalCenter: parent.verticalCenter
                    text: level.modelData[0]
                }

                AppText {
                    x: 88
                    anchors.verticalCenter: parent.verticalCenter
                    text: level.modelData[1]
                    color: Theme.hint
                    font.pixelSize: 12
                }

                ScoreBar {
                    x: 122
                    anchors.verticalCenter: parent.verticalCenter
                    width: parent.width - x - 52
                    score: level.modelData[3] || 0
                }

                AppText {
                    anchors.right: parent.right
                    anchors.rightMargin: 16
                    anchors.verticalCenter: parent.verticalCenter
                    text: level.modelData[2]
                    color: Theme.hint
                    font.pixelSize: 12
                }
            }
        }

        Rectangle {
            x: 16
            width: parent.width - 32
            height: 1
            color: Theme.divider
        }
    }

    Column {
        visible: info.logic.recentServers.length > 0
        width: parent.width

        Item {
            width: parent.width
            height: 52

            Row {
                x: 16
                anchors.verticalCenter: parent.verticalCenter
                spacing: 6

                SkinImage {
                    width: 20
                    height: 20
                    name: "profile_time_icon"
                }

                AppText {
                    text: "最新开区"
                    color: Theme.title
                    font.pixelSize: 16
                    font.bold: true
                }
            }

            TextButton {
                objectName: "moreServers"
                visible: info.logic.hasMoreServers
                anchors.right: parent.right
                anchors.rightMargin: 8
                anchors.verticalCenter: parent.verticalCenter
                text: "查看更多 +"
                color: Theme.link
                font.pixelSize: 12
                onTapped: info.logic.showServers()
            }
        }

        Repeater {
            model: info.logic.recentServers

            Item {
                id: server

                required property int index
                required property var modelData

                width: info.width
                height: 38

                ServerTime {
                    id: time

                    x: 16
                    anchors.verticalCenter: parent.verticalCenter
                    row: server.modelData
                }

                AppText {
                    anchors.left: time.right
                    anchors.leftMargin: 10
                    anchors.right: start.left
                    anchors.rightMargin: 10
                    anchors.verticalCenter: parent.verticalCenter
                    text: server.modelData.name
                    elide: Text.ElideRight
                }

                GoldButton {
                    id: start

                    objectName: "start" + server.index
                    anchors.right: parent.right
                    anchors.rightMargin: 16
                    anchors.verticalCenter: parent.verticalCenter
                    width: 76
                    height: 28
                    fontSize: 12
                    throttle: 2000
                    text: "开始游戏"
                    onTapped: info.logic.startServer(server.index)
                }
            }
        }

        Rectangle {
            x: 16
            width: parent.width - 32
            height: 1
            color: Theme.divider
        }
    }
}
