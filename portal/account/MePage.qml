import QtQuick
import portal

Rectangle {
    id: page

    required property var logic
    readonly property bool pointsKnown: logic.points.score !== undefined
    readonly property bool pointsSigned: pointsKnown && logic.points.todayScoreFlag

    color: Theme.page
    onVisibleChanged: {
        if (visible)
            logic.refresh();
    }

    GradientShape {
        width: parent.width
        height: parent.height * 0.37
        colors: Theme.dark ? ["#3A2A1C", "#141414"] : ["#FFE2A8", "#F7F5F1"]
    }

    Flickable {
        anchors.fill: parent
        contentHeight: content.height + 28
        boundsBehavior: Flickable.StopAtBounds
        visible: !cover.visible

        Column {
            id: content

            width: parent.width
            spacing: 12

            Item {
                width: parent.width
                height: 168

                ProfileHeader {
                    y: 78
                    width: parent.width
                    logic: page.logic
                }

                Row {
                    anchors.right: parent.right
                    anchors.rightMargin: 15
                    y: 44
                    spacing: 18

                    TopButton {
                        objectName: "scan"
                        visible: page.logic.scansCodes
                        name: "user_information/qr_code_scanner"
                        onTapped: page.logic.open("/scan_tip_screen")
                    }

                    TopButton {
                        objectName: "theme"
                        name: "user_information/theme_change"
                        onTapped: page.logic.changeTheme()
                    }

                    TopButton {
                        objectName: "setting"
                        name: "user_information/setting"
                        onTapped: page.logic.open("/setting_screen")
                    }
                }
            }

            Loader {
                x: 16
                width: parent.width - 32
                sourceComponent: page.logic.showsPoints ? points : rankings
            }

            Cells {
                entries: page.logic.shortcuts
            }

            BannerCarousel {
                x: 16
                width: parent.width - 32
                visible: height > 0
                radius: 8
                logic: page.logic.banners
            }

            Cells {
                entries: page.logic.services
            }
        }
    }

    LoadingOverlay {
        id: cover

        loading: page.logic.status === PageLogic.Loading
    }

    Component {
        id: points

        PictureBox {
            height: width * 0.2
            radius: 8
            name: "bonus_points/bg_bonus_points"

            Row {
                anchors.fill: parent

                Tile {
                    objectName: "points"
                    title: page.pointsKnown ? page.logic.points.score + "积分" : "积分"
                    icon: page.pointsKnown ? "" : "bonus_points/ic_bonus_points"
                    detail: page.pointsSigned || (User.loggedIn && !page.pointsKnown) ? "做任务赚积分" : "今日签到+" + (page.logic.points.todayScore || 1) + "分"
                    marked: !page.pointsSigned && (page.pointsKnown || !User.loggedIn)
                    mark: "签"
                    onTapped: page.logic.openPoints()
                }

                Tile {
                    objectName: "lottery"
                    title: "每日抽奖"
                    icon: "bonus_points/ic_daily_raffle"
                    detail: "抽现金红包"
                    marked: page.logic.points.luckDrawUpdate === true
                    onTapped: page.logic.openLottery()
                }

                Tile {
                    objectName: "mall"
                    title: "积分商城"
                    icon: "bonus_points/ic_points_mall"
                    detail: "免费兑好礼"
                    marked: page.logic.points.mallUpdate === true
                    onTapped: page.logic.openMall()
                }
            }
        }
    }

    Component {
        id: rankings

        PictureBox {
            height: 52
            radius: 8
            name: "me_top_center"

            SkinImage {
                id: crown

                x: 12
                anchors.verticalCenter: parent.verticalCenter
                width: 49
                height: 29
                name: "player_rank_name"
            }

            AppText {
                anchors.left: crown.right
                anchors.leftMargin: 10
                anchors.verticalCenter: parent.verticalCenter
                text: "榜单来袭，快去看看吧~"
                font.pixelSize: 13
            }

            SkinImage {
                anchors.right: parent.right
                anchors.rightMargin: 12
                anchors.verticalCenter: parent.verticalCenter
                width: 70
                height: 21
                name: "player_rank_detail"
            }

            TapArea {
                objectName: "rankings"
                onTapped: page.logic.openRankings()
            }
        }
    }

    component TopButton: IconButton {
        width: 28
        height: 28
    }

    component Tile: Item {
        id: tile

        property string title
        property string icon
        property string detail
        property string mark: "新"
        property bool marked: false

        signal tapped

        width: parent.width / 3
        height: parent.height

        Column {
            anchors.centerIn: parent
            spacing: 5

            Row {
                anchors.horizontalCenter: parent.horizontalCenter
                spacing: 4

                SkinImage {
                    anchors.verticalCenter: parent.verticalCenter
                    visible: tile.icon !== ""
                    width: 18
                    height: 18
                    name: tile.icon || "bonus_points/ic_bonus_points"
                }

                AppText {
                    objectName: tile.objectName + "Title"
                    width: Math.min(implicitWidth, tile.width - 30)
                    text: tile.title
                    color: Theme.title
                    font.pixelSize: 15
                    font.bold: true
                    elide: Text.ElideRight
                }
            }

            AppText {
                objectName: tile.objectName + "Detail"
                anchors.horizontalCenter: parent.horizontalCenter
                text: tile.detail
                color: Theme.textSoft
                font.pixelSize: 11
            }
        }

        Rectangle {
            visible: tile.marked
            anchors.right: parent.right
            anchors.rightMargin: 6
            y: -6 // a narrow tile has no room beside its title
            width: 18
            height: 15
            radius: 5
            color: "#F65240"

            AppText {
                anchors.centerIn: parent
                text: tile.mark
                color: "#FFFFFF"
                font.pixelSize: 10
            }
        }

        TapArea {
            onTapped: tile.tapped()
        }
    }

    // Four in a row.
    component Cells: Rectangle {
        property alias entries: cells.model

        x: 16
        width: parent.width - 32
        height: grid.height + 20
        radius: 8
        color: Theme.card

        Grid {
            id: grid

            y: 10
            columns: 4
            rowSpacing: 12

            Repeater {
                id: cells

                MeEntryCell {
                    required property var modelData

                    objectName: modelData.name
                    width: (page.width - 32) / 4
                    name: modelData.name
                    marked: modelData.marked
                    count: modelData.name === "notification" ? User.messageHintCount : 0
                    onTapped: page.logic.choose(modelData.name)
                }
            }
        }
    }
}
