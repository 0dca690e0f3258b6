// Played games with their servers. A tap on a game opens it; while editing, whole games can be chosen and deleted.
import QtQuick
import portal

Item {
    id: page

    required property var logic
    readonly property bool hasGames: list.view.count > 0

    RefreshList {
        id: list

        objectName: "playedGames"
        anchors.fill: parent
        anchors.bottomMargin: page.logic.editing ? 70 : 0
        visible: page.hasGames
        logic: page.logic
        pullUp: false

        delegate: Loader {
            id: row

            required property int index
            required property var model

            width: ListView.view.width
            height: model.merged ? 82 : 62
            sourceComponent: model.kind === 0 ? game : model.kind === 1 ? server : ending

            Component {
                id: game

                PlayedGameHeader {
                    model: row.model
                    editing: page.logic.editing
                    onToggled: page.toggle(row.index, row.y)
                    onTicked: page.logic.toggleSelected(row.index)
                }
            }

            Component {
                id: server

                PlayedServerRow {
                    model: row.model
                    editing: page.logic.editing
                    onPlayed: page.logic.play(row.index)
                    onPlayedOnCloud: page.logic.playOnCloud(row.index)
                }
            }

            Component {
                id: ending

                Item {
                    AppText {
                        anchors.centerIn: parent
                        text: "仅显示近一年游戏记录"
                        color: Theme.hint
                        font.pixelSize: 12
                    }
                }
            }
        }
    }

    function toggle(index, y) {
        const view = list.view;
        logic.toggleGame(index);
        const distance = logic.revealDistance(index, y - view.contentY, view.height);
        if (distance === 0)
            return;
        scrolling.from = view.contentY;
        scrolling.to = view.contentY + distance;
        scrolling.restart();
    }

    NumberAnimation {
        id: scrolling

        target: list.view
        property: "contentY"
        duration: 800
        easing.type: Easing.Bezier
        easing.bezierCurve: [0.25, 0.1, 0.25, 1, 1, 1]
    }

    EmptyView {
        readonly property bool failed: page.logic.status === PageLogic.Error

        objectName: "nothingPlayed"
        anchors.horizontalCenter: parent.horizontalCenter
        y: 120
        width: parent.width - 64
        visible: !page.hasGames && page.logic.status !== PageLogic.Loading
        text: failed ? "加载失败，请检查网络是否正常~" : "没有查到最近在玩的游戏，快去玩喜欢的游戏吧～"
        action: failed ? "重新加载" : "立即前往"
        onTapped: failed ? page.logic.reload() : page.logic.goToFirstTab()
    }

    LoadingOverlay {
        loading: page.logic.status === PageLogic.Loading
    }

    ManageBar {
        anchors.bottom: parent.bottom
        width: parent.width
        visible: page.logic.editing
        logic: page.logic
    }
}
