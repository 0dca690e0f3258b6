// Which device gained nothing. Its link plays there, its cross takes it away.
import QtQuick
import portal

TopNotice {
    id: notice

    required property var logic

    height: text.height + link.height + 16

    Text {
        id: text

        objectName: "noticeText"
        x: 16
        y: 14
        width: close.x - x - 16
        color: "#FFFFFF"
        font.pixelSize: 14
        wrapMode: Text.Wrap
        maximumLineCount: 5
        elide: Text.ElideRight
        textFormat: Text.StyledText
        text: App.styled([["云设备：", "", true], [notice.logic.device + "；"], ["挂机区服：", "", true], [notice.logic.server + " 近5分钟无收益产生。"]])
    }

    TextButton {
        id: link

        objectName: "noticePlay"
        anchors.top: text.bottom
        x: text.x - inset
        text: "点击终止挂机并进入游戏查看>>"
        color: "#DCAE61"
        onTapped: notice.logic.play()
    }

    IconButton {
        id: close

        objectName: "noticeClose"
        anchors.right: parent.right
        anchors.rightMargin: 14
        y: 14
        width: 18
        height: 18
        name: "ic_snackbar_clone"
        onTapped: notice.logic.dismiss()
    }
}
