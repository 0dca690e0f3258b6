import QtQuick
import portal

Page {
    id: page

    title: "云挂机记录"
    loading: logic.status === PageLogic.Loading
    trailing: IconButton {
        objectName: "share"
        visible: page.logic.status === PageLogic.Success
        width: 28
        height: 28
        name: "play_games/icon_cloud_game_battle_report_share"
        onTapped: page.logic.share()
    }

    LoadFailed {
        anchors.centerIn: parent
        logic: page.logic
    }

    ReportCard {
        id: card

        anchors.fill: parent
        visible: page.logic.status === PageLogic.Success
        logic: page.logic
    }

    Rectangle {
        id: overlay

        property real away: page.logic.sharing ? 0 : 1

        parent: page
        z: 20
        anchors.fill: parent
        visible: away < 1
        color: "#CC000000"
        opacity: 1 - away

        Behavior on away {
            NumberAnimation {
                duration: page.logic.sharing ? 500 : 100
                easing.type: Easing.OutCubic
            }
        }

        MouseArea {
            anchors.fill: parent
        }

        ReportCard {
            anchors.horizontalCenter: parent.horizontalCenter
            y: parent.height * 0.13 + overlay.away * parent.height
            width: parent.width * 0.7
            height: parent.height * 0.68
            radius: 8
            logic: page.logic
        }

        IconButton {
            objectName: "endSharing"
            x: 16
            y: 53
            width: 28
            height: 28
            name: "play_games/icon_cloud_game_battle_report_back"
            onTapped: page.logic.endSharing()
        }

        GoldButton {
            objectName: "saveReport"
            anchors.horizontalCenter: parent.horizontalCenter
            anchors.bottom: parent.bottom
            anchors.bottomMargin: parent.height * 0.07
            width: parent.width * 0.7
            height: 46
            direction: "right"
            colors: ["#FB9316", "#FF5C00"]
            textColor: "#FFFFFF"
            fontSize: 18
            text: "保存至相册分享"
            onTapped: page.logic.save(card)
        }
    }
}
