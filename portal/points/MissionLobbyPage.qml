import QtQuick
import portal

Rectangle {
    id: page

    required property var logic

    color: Theme.page

    Item {
        id: bar

        width: parent.width
        height: 91

        SkinImage {
            anchors.fill: parent
            name: "mission_lobby/mission_appbar_bg"
        }

        AvatarImageView {
            x: 10
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 2
            width: 46
            height: 46
            inset: 8
            frame: "30"
            url: User.headImg
            marked: page.logic.risky

            TapArea {
                objectName: "user"
                onTapped: page.logic.open("/personal_data_screen")
            }
        }

        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 14
            spacing: 4

            AppText {
                text: "任务大厅"
                color: Theme.title
                font.pixelSize: 18
            }

            SkinImage {
                anchors.verticalCenter: parent.verticalCenter
                width: 16
                height: 16
                name: "mission_lobby/mission_appbar_notice"
            }
        }

        TapArea {
            objectName: "rules"
            anchors.fill: undefined
            anchors.horizontalCenter: parent.horizontalCenter
            anchors.bottom: parent.bottom
            width: 130
            height: 44
            onTapped: page.logic.showRules()
        }

        Row {
            anchors.right: parent.right
            anchors.rightMargin: 14
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 12
            spacing: 16

            IconButton {
                objectName: "search"
                width: 24
                height: 24
                name: "mission_lobby/mission_appbar_search"
                onTapped: page.logic.open("/mission_search_page")
            }

            MessageIcon {
                onTapped: page.logic.open("/message_list_screen")
            }
        }
    }

    Row {
        id: entries

        x: 16
        y: bar.height + 8
        spacing: 12

        Repeater {
            model: [["mission_lobby/mission_my_mission", "/mission_lobby_mine_page"], ["mission_lobby/mission_my_coupon", "/mission_game_coupon_screen"]]

            IconButton {
                required property var modelData

                objectName: modelData[1]
                width: (page.width - 44) / 2
                height: width * 0.36
                name: modelData[0]
                onTapped: page.logic.open(modelData[1])
            }
        }
    }

    ListBody {
        id: list

        anchors.fill: parent
        anchors.topMargin: entries.y + entries.height + 12
        logic: page.logic
        emptyText: "暂无任务"
        classicHeader: false
        completedText: "任务信息已更新"

        delegate: MissionCard {
            onTapped: page.logic.show(index)
        }
    }
}
