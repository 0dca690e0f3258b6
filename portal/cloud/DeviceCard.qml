// One cloud device. `acted` names the action that was tapped.
import QtQuick
import portal

Rectangle {
    id: card

    required property var model
    property bool showsOnly: false // its name can't be changed here
    readonly property var actions: model.actions
    readonly property var looks: ({
            "renew": ["设备续费", "play_games/icon_play_games_renew"],
            "data": ["数据查看", "play_games/icon_play_games_data"],
            "stop": ["退出挂机", "play_games/icon_play_games_quit"],
            "upgrade": ["设备升级", "play_games/ic_cloud_hang_list_upgrade"]
        })

    signal acted(string action)
    signal renamed

    radius: 8
    color: Theme.card
    height: 114 + buttons.height

    SkinImage {
        id: badge

        width: card.model.badgeWidth
        height: card.model.badgeHeight
        name: card.model.badge
    }

    Item {
        id: title

        anchors.left: badge.right
        anchors.leftMargin: 8
        anchors.right: remaining.left
        anchors.rightMargin: 8
        height: 44

        AppText {
            id: name

            objectName: "cloudName"
            anchors.verticalCenter: parent.verticalCenter
            width: Math.min(implicitWidth, parent.width - (card.showsOnly ? 0 : 22))
            text: card.model.name
            color: Theme.title
            font.pixelSize: 15
            elide: Text.ElideRight
        }

        SkinImage {
            anchors.left: name.right
            anchors.leftMargin: 6
            anchors.verticalCenter: parent.verticalCenter
            visible: !card.showsOnly
            width: 14
            height: 14
            name: "play_games/icon_play_games_edit"
        }

        TapArea {
            objectName: "renameDevice"
            onTapped: card.renamed()
        }
    }

    Row {
        id: remaining

        anchors.right: parent.right
        anchors.rightMargin: 12
        anchors.verticalCenter: title.verticalCenter

        AppText {
            visible: card.width > 300 // else the name needs its place
            text: "剩余："
            color: Theme.hint
            font.pixelSize: 12
        }

        AppText {
            objectName: "remaining"
            text: card.model.remaining
            color: card.model.endsSoon ? "#E02020" : Theme.hint
            font.pixelSize: 12
        }
    }

    Rectangle {
        y: 44
        x: 12
        width: parent.width - 24
        height: 1
        color: Theme.divider
    }

    SkinImage {
        id: picture

        x: 12
        y: 57
        width: 44
        height: 44
        name: card.model.busy ? card.model.icon : "play_games/icon_play_games_leisure"
    }

    AppText {
        id: game

        anchors.left: picture.right
        anchors.leftMargin: 10
        y: 60
        width: Math.min(implicitWidth, chip.x - x - 8)
        text: card.model.busy ? card.model.gameName : "请前往【游戏】点击云挂机启动游戏"
        color: Theme.text
        font.bold: card.model.busy
        font.pixelSize: card.model.busy ? 15 : 12
        elide: Text.ElideRight
    }

    AppText {
        x: game.x
        y: 82
        width: parent.width - x - 12
        visible: card.model.busy
        text: card.model.serverName
        color: Theme.hint
        font.pixelSize: 12
        elide: Text.ElideRight
    }

    Row {
        id: chip

        readonly property color tint: card.model.busy ? (Theme.dark ? "#4B9FFF" : "#0D68C4") : (Theme.dark ? "#7CC42A" : "#3F7A00")

        anchors.right: parent.right
        anchors.rightMargin: 12
        y: 60
        spacing: 5

        Rectangle {
            anchors.verticalCenter: parent.verticalCenter
            width: 6
            height: 6
            radius: 3
            color: chip.tint
        }

        AppText {
            objectName: "deviceState"
            text: card.model.busy ? "挂机中" : "空闲"
            color: chip.tint
            font.pixelSize: 12
        }
    }

    Item {
        id: buttons

        anchors.bottom: parent.bottom
        width: parent.width
        height: card.actions.length ? 44 : 14

        Repeater {
            model: card.actions

            Item {
                id: action

                required property int index
                required property string modelData

                x: index * buttons.width / 3
                width: buttons.width / 3
                height: buttons.height

                Row {
                    x: action.index === 0 ? 12 : action.index === 1 ? (parent.width - width) / 2 : parent.width - width - 12
                    anchors.verticalCenter: parent.verticalCenter
                    spacing: 5

                    SkinImage {
                        anchors.verticalCenter: parent.verticalCenter
                        width: 16
                        height: 16
                        name: card.looks[action.modelData][1]
                    }

                    AppText {
                        text: card.looks[action.modelData][0]
                        font.pixelSize: 13
                    }
                }

                TapArea {
                    objectName: action.modelData
                    onTapped: card.acted(action.modelData)
                }
            }
        }
    }
}
