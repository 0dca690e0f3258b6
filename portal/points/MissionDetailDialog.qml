import QtQuick
import portal

Item {
    id: dialog

    required property var logic
    readonly property var mission: logic.mission
    readonly property int phase: logic.state
    readonly property var stamps: ["not_start", "progressing", "progressing", "completed", "expired", "empty"]

    width: (parent ? parent.width : 390) * 0.785
    height: card.height + 52

    Spinner {
        anchors.centerIn: parent
        width: 32
        height: 32
        visible: !card.visible
        color: Theme.panelText
    }

    Rectangle {
        id: card

        width: parent.width
        height: rows.height + 40
        visible: dialog.logic.status === PageLogic.Success
        radius: 12
        color: Theme.dialog

        MouseArea { // a tap on the card doesn't close it
            anchors.fill: parent
        }

        SkinImage {
            anchors.right: parent.right
            anchors.rightMargin: 10
            anchors.bottom: parent.bottom
            anchors.bottomMargin: dialog.phase === 1 ? 72 : 12
            width: 76
            height: 76
            opacity: 0.5
            name: "mission_lobby/mission_state_" + dialog.stamps[dialog.phase]
        }

        Column {
            id: rows

            x: 20
            y: 20
            width: parent.width - 40
            spacing: 8

            AppText {
                objectName: "missionTitle"
                width: parent.width
                horizontalAlignment: Text.AlignHCenter
                text: dialog.mission.groupName
                color: Theme.dialogTitle
                font.pixelSize: 17
                font.bold: true
                elide: Text.ElideRight
            }

            Heading {
                text: "体验指定区服"
            }

            Point {
                text: dialog.mission.serverName
            }

            Heading {
                text: "任务内容"
            }

            Repeater {
                model: dialog.logic.goals

                Point {
                    required property var modelData
                    readonly property bool counts: modelData.length === 3

                    text: modelData[0]
                    now: counts ? modelData[1] : -1
                    target: counts ? modelData[2] : -1
                }
            }

            Heading {
                text: "领取奖励"
            }

            Point {
                text: "奖励：" + dialog.mission.rewardDetail
            }

            Heading {
                text: "任务说明"
            }

            Point {
                text: "达到任务要求后需退出游戏可领取奖励"
            }

            Point {
                text: "游戏账号必须和当前登录账号一致，否则任务无法完成"
            }

            AppText {
                objectName: "missionTime"
                visible: text !== ""
                topPadding: 6
                text: dialog.logic.time
                color: "#C8321E"
                font.pixelSize: 13
            }

            GoldButton {
                objectName: "join"
                visible: dialog.phase === 1
                width: parent.width
                height: 42
                colors: ["#FDA13C", "#F4702A"]
                textColor: "#FFFFFF"
                text: "立即参与"
                onTapped: dialog.logic.join()
            }
        }
    }

    IconButton {
        objectName: "leaveMission"
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.bottom: parent.bottom
        width: 32
        height: 32
        visible: card.visible
        name: "mission_lobby/mission_content_closed"
        onTapped: dialog.logic.leave()
    }

    component Heading: AppText {
        topPadding: 4
        color: Theme.dialogTitle
        font.bold: true
    }

    component Point: Row {
        id: point

        property string text
        property int now: -1
        property int target: -1

        spacing: 8

        Rectangle {
            y: 7
            width: 5
            height: 5
            radius: 2.5
            color: "#E2211C"
        }

        AppText {
            width: rows.width - 13
            text: App.styled(point.target < 0 ? [[point.text]] : [[point.text + "("], [point.now.toString(), point.now < point.target ? "#E2211C" : "#3E8A00"], ["/" + point.target + ")"]])
            textFormat: Text.StyledText
            color: Theme.dialogText
            font.pixelSize: 13
            wrapMode: Text.Wrap
        }
    }
}
