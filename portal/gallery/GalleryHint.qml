import QtQuick
import portal

Rectangle {
    width: hint.implicitWidth + 24
    height: 36
    radius: 8
    color: Theme.notice

    AppText {
        id: hint

        anchors.centerIn: parent
        text: "点击任意位置关闭"
        color: "#ffffff"
    }
}
