import QtQuick
import portal

Page {
    id: page

    title: "选择游戏"

    AppText {
        id: caption

        x: 16
        height: 36
        verticalAlignment: Text.AlignVCenter
        visible: list.view.count > 0
        text: "最近玩过的游戏"
        color: Theme.hint
        font.pixelSize: 12
    }

    ListBody {
        id: list

        anchors.fill: parent
        anchors.topMargin: 36
        logic: page.logic
        emptyText: "暂无符合条件的游戏区服"
        view.footer: null

        delegate: Column {
            id: group

            required property int index
            required property var model
            readonly property bool isEnd: model.entries.length === 0

            width: list.width

            AppText {
                visible: group.isEnd
                width: parent.width
                height: 50
                horizontalAlignment: Text.AlignHCenter
                verticalAlignment: Text.AlignVCenter
                text: "已显示全部"
                color: Theme.hint
                font.pixelSize: 12
            }

            Rectangle {
                visible: !group.isEnd
                width: parent.width
                height: 60
                color: Theme.card

                SkinImage {
                    x: 16
                    anchors.verticalCenter: parent.verticalCenter
                    width: 40
                    height: 40
                    name: group.model.iconUrl || (group.model.gameInfoId === 23 ? "jvq_icon" : "kwz_icon")
                }

                AppText {
                    x: 68
                    anchors.verticalCenter: parent.verticalCenter
                    width: parent.width - 110
                    text: group.model.mainAgentName
                    color: Theme.title
                    font.pixelSize: 15
                    elide: Text.ElideRight
                }

                SkinImage {
                    anchors.right: parent.right
                    anchors.rightMargin: 16
                    anchors.verticalCenter: parent.verticalCenter
                    width: 16
                    height: 16
                    name: group.model.expanded ? "arrow_down" : "arrow_up"
                }

                Rectangle {
                    anchors.bottom: parent.bottom
                    width: parent.width
                    height: 1
                    color: Theme.divider
                }

                TapArea {
                    objectName: "game" + group.index
                    once: true
                    onTapped: page.logic.toggle(group.index)
                }
            }

            Repeater {
                model: group.model.expanded ? group.model.entries : []

                Item {
                    id: server

                    required property int index
                    required property var modelData
                    readonly property bool on: modelData.serverId === page.logic.selected

                    width: group.width
                    height: 48

                    AppText {
                        x: 68
                        anchors.verticalCenter: parent.verticalCenter
                        width: parent.width - 110
                        text: server.modelData.isMerge ? server.modelData.mergeServerName : server.modelData.serverName
                        color: server.on ? Theme.price : Theme.text
                        elide: Text.ElideRight
                    }

                    SkinImage {
                        visible: server.on
                        anchors.right: parent.right
                        anchors.rightMargin: 16
                        anchors.verticalCenter: parent.verticalCenter
                        width: 16
                        height: 16
                        name: "mission_lobby/icon_mission_game_coupon_select_server"
                    }

                    Rectangle {
                        visible: server.index > 0
                        x: 68
                        width: parent.width - 84
                        height: 0.5
                        color: Theme.divider
                    }

                    TapArea {
                        objectName: "server" + group.index + "." + server.index
                        onTapped: page.logic.choose(group.index, server.index)
                    }
                }
            }
        }
    }
}
