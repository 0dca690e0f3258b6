// Two pages side by side under one header.
import QtQuick
import portal

Rectangle {
    id: page

    required property var logic
    readonly property var games: logic.games
    readonly property var cloud: logic.cloud
    readonly property bool showsCloud: logic.page === 1

    color: Theme.page

    Rectangle {
        id: header

        z: 1
        width: parent.width
        height: 91
        color: Theme.titleBar

        Row {
            x: 14
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 6
            visible: !page.games.editing
            spacing: 24

            Repeater {
                model: ["游戏", "云挂机"]

                Item {
                    id: tab

                    required property int index
                    required property string modelData
                    readonly property bool on: index === page.logic.page

                    width: name.implicitWidth
                    height: 38

                    AppText {
                        id: name

                        anchors.bottom: bar.top
                        anchors.bottomMargin: 3
                        text: tab.modelData
                        color: tab.on ? Theme.title : Theme.textSoft
                        font.pixelSize: tab.on ? 20 : 15
                        font.weight: tab.on ? Font.DemiBold : Font.Normal
                    }

                    Rectangle {
                        id: bar

                        anchors.bottom: parent.bottom
                        anchors.horizontalCenter: parent.horizontalCenter
                        width: 28
                        height: 4
                        radius: 2
                        color: tab.on ? Theme.loginGold : "transparent"
                    }

                    TapArea {
                        objectName: "games" + tab.index
                        onTapped: pages.show(tab.index)
                    }
                }
            }
        }

        Row {
            anchors.right: parent.right
            anchors.rightMargin: 14
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 9
            visible: !page.games.editing
            spacing: 20

            Entry {
                name: "play_games/icon_play_games_merge_device"
                visible: page.showsCloud && page.cloud.canMerge
                onTapped: page.cloud.merge()
            }

            Entry {
                name: "play_games/icon_play_games_wechat_alert"
                visible: page.showsCloud && page.logic.hasWechatAlerts && page.cloud.rows.count > 0
                onTapped: page.logic.open("/cloud_game_wechat_alert_page")
            }

            Entry {
                name: "play_games/icon_play_games_purchase"
                visible: page.showsCloud
                onTapped: page.cloud.buy(8, "play_games")
            }

            Entry {
                name: "play_games/icon_play_games_course"
                visible: page.showsCloud
                onTapped: page.logic.openCourse()
            }

            Entry {
                name: "play_games/icon_play_games_manage"
                visible: !page.showsCloud
                onTapped: page.games.toggleEditing()
            }
        }

        AppText {
            x: 14
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 12
            visible: page.games.editing
            text: "游戏管理"
            color: Theme.title
            font.pixelSize: 20
            font.weight: Font.DemiBold
        }

        TextButton {
            objectName: "endEditing"
            anchors.right: parent.right
            anchors.rightMargin: 6
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 4
            visible: page.games.editing
            text: "退出管理"
            onTapped: page.games.toggleEditing()
        }
    }

    TabPages {
        id: pages

        property bool begun: false // a new list shows its first page for a moment

        anchors.fill: parent
        anchors.topMargin: header.height
        pages: 2
        highlightMoveDuration: 300
        interactive: !page.games.editing
        onCurrentIndexChanged: {
            if (begun)
                page.logic.show(currentIndex);
        }
        Component.onCompleted: {
            positionViewAtIndex(currentIndex = page.logic.page, ListView.Beginning);
            begun = true;
        }

        Connections {
            function onPageChanged() {
                pages.currentIndex = page.logic.page;
            }

            target: page.logic
        }

        delegate: LazyTab {
            sourceComponent: index === 0 ? played : cloudDevices
        }
    }

    Component {
        id: played

        Item {
            BannerCarousel {
                id: banners

                width: parent.width
                logic: page.logic.banners
            }

            PlayedGamesView {
                width: parent.width
                y: banners.height
                height: parent.height - y
                logic: page.games
            }
        }
    }

    Component {
        id: cloudDevices

        CloudHangView {
            logic: page.cloud
        }
    }

    component Entry: IconButton {
        objectName: name
        width: 20
        height: 31
        fit: "contain"
        throttle: 2000
    }
}
