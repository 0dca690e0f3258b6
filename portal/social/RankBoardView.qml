// One ranking: its first player large, the others as rows, and the user's own place at the bottom.
import QtQuick
import portal

Item {
    id: view

    required property var logic
    required property var board // a RankBoard
    property string totalLabel // "": no total
    readonly property var first: board.first

    ListView {
        anchors.fill: parent
        anchors.bottomMargin: mine.height
        visible: !view.board.unranked
        clip: true
        boundsBehavior: Flickable.StopAtBounds
        model: view.board.rows
        header: view.first.name === undefined ? null : leader

        delegate: Item {
            id: row

            required property var model

            width: ListView.view.width
            height: 66

            Item {
                x: 16
                width: 34
                height: parent.height

                SkinImage {
                    anchors.centerIn: parent
                    visible: row.model.place === 2 || row.model.place === 3
                    width: 34
                    height: 22
                    name: "player_rank_" + (row.model.place === 3 ? 3 : 2)
                }

                AppText {
                    anchors.centerIn: parent
                    visible: row.model.place !== 2 && row.model.place !== 3
                    text: row.model.place
                    font.pixelSize: 16
                }
            }

            AvatarImageView {
                x: 62
                anchors.verticalCenter: parent.verticalCenter
                width: 46
                height: 46
                url: row.model.headImg
            }

            Column {
                x: 120
                anchors.verticalCenter: parent.verticalCenter
                spacing: 8

                AppText {
                    text: row.model.name
                    color: Theme.title
                    font.pixelSize: 16
                }

                Row {
                    id: titles

                    readonly property var names: row.model.titles
                    readonly property real across: Math.min(71, (row.width - 148) / Math.max(1, names.length))

                    visible: names.length > 0
                    spacing: 6

                    Repeater {
                        model: titles.names

                        SkinImage {
                            required property string modelData

                            width: titles.across
                            height: width / 71 * 18
                            name: modelData
                        }
                    }
                }
            }

            Rectangle {
                anchors.bottom: parent.bottom
                width: parent.width
                height: 1
                color: Theme.divider
            }
        }
    }

    Component {
        id: leader

        Item {
            width: view.width
            height: 210
            clip: true

            NetImage { // so few dots that it looks blurred
                width: 12
                height: 7
                scale: parent.width / width * 1.1
                anchors.centerIn: parent
                placeholder: "transparent"
                error: "transparent"
                url: view.first.headImg
            }

            Rectangle {
                anchors.fill: parent
                color: Theme.dark ? "#80000000" : "#60FFFFFF"
            }

            AvatarImageView {
                anchors.horizontalCenter: parent.horizontalCenter
                y: 18
                width: 116
                height: 116
                inset: 20
                frame: "player_rank_1_header"
                url: view.first.headImg
            }

            PictureBox {
                visible: view.totalLabel !== ""
                anchors.right: parent.right
                anchors.rightMargin: 14
                y: 40
                width: 84
                height: 56
                name: "rank_count_bg"

                Column {
                    anchors.centerIn: parent
                    spacing: 2

                    AppText {
                        anchors.horizontalCenter: parent.horizontalCenter
                        text: view.totalLabel
                        color: "#5A3A10"
                        font.pixelSize: 12
                    }

                    AppText {
                        anchors.horizontalCenter: parent.horizontalCenter
                        text: view.board.total
                        color: "#5A3A10"
                        font.pixelSize: 18
                        font.bold: true
                    }
                }
            }

            PictureBox {
                anchors.horizontalCenter: parent.horizontalCenter
                y: 148
                width: parent.width - 48
                height: 46
                name: "player_rank_1_bg"

                AppText {
                    objectName: "leader"
                    anchors.centerIn: parent
                    text: App.styled([["恭喜  "], [view.first.name, "#A02010", true], ["  雄踞封面"]])
                    textFormat: Text.StyledText
                    color: "#5A3A10"
                    font.pixelSize: 15
                }
            }
        }
    }

    SkinImage {
        anchors.centerIn: parent
        visible: view.board.unranked
        width: 112
        height: 105.5
        name: "not_has_rank"
    }

    Rectangle {
        id: mine

        anchors.bottom: parent.bottom
        width: parent.width
        height: 60
        color: Theme.bottomBar

        AvatarImageView {
            x: 16
            anchors.verticalCenter: parent.verticalCenter
            width: 40
            height: 40
            url: User.headImg
        }

        AppText {
            objectName: "mine"
            x: 68
            anchors.verticalCenter: parent.verticalCenter
            text: "我的排名：" + (view.board.myPlace || (User.loggedIn ? "未上榜" : "未登录"))
            font.pixelSize: 15
        }

        TapArea {
            objectName: "myPlace"
            onTapped: view.logic.tapMyPlace()
        }
    }
}
