// Which device gained nothing. A tap or a swipe beside the text takes the notice away.
import QtQuick
import portal

TopNotice {
    id: notice

    required property var logic

    height: text.height + 68

    MouseArea {
        objectName: "noticeBar"
        anchors.fill: parent
        onReleased: notice.logic.dismiss()
    }

    Text {
        id: text

        objectName: "noticeText"
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 16
        x: 16
        width: parent.width * 0.8
        color: "#FFFFFF"
        font.pixelSize: 14
        wrapMode: Text.Wrap
        maximumLineCount: 6
        elide: Text.ElideRight
        textFormat: Text.StyledText
        text: App.styled([["云设备：", "", true], [notice.logic.device + "；"], ["挂机区服：", "", true], [notice.logic.server + " 近5分钟无收益产生。"], ["点击终止挂机并进入游戏查看>>", "#DCAE61"]])

        MouseArea {
            objectName: "noticePlay"
            anchors.fill: parent
            onClicked: notice.logic.play()
        }
    }

    SkinImage {
        anchors.right: parent.right
        anchors.rightMargin: 16
        anchors.verticalCenter: text.verticalCenter
        width: 18
        height: 18
        name: "ic_snackbar_clone"
    }
}
