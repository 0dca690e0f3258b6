import QtQuick
import portal

Page {
    id: page

    title: logic.title || "我的奖品"
    bar.showDivider: true

    Column {
        width: parent.width
        topPadding: 75
        spacing: 12

        PlayOnce {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 80
            height: 80
            name: "bonus_points/prize_get_success_icon"
            onCompleted: page.logic.leaveSoon()
        }

        AppText {
            objectName: "received"
            anchors.horizontalCenter: parent.horizontalCenter
            topPadding: 20
            text: "领取成功"
            color: Theme.title
            font.pixelSize: 16
        }

        AppText {
            anchors.horizontalCenter: parent.horizontalCenter
            visible: page.logic.title === ""
            text: "奖品将于15个工作日内发出"
            color: Theme.hint
            font.pixelSize: 12
        }
    }
}
