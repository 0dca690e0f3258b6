// "正在加载" over a page. While it shows, taps don't reach what is below.
import QtQuick
import portal

Item {
    id: overlay

    property bool loading: true
    property bool blocking: true
    property bool ofPage: true // the window has one for all taps, which a page's own takes the place of
    property string text: "正在加载"
    property real offset: 91 // the panel stands half of it above the middle

    anchors.fill: parent
    visible: loading
    z: 10
    onVisibleChanged: App.waiting.cover(overlay, visible && ofPage)
    Component.onCompleted: App.waiting.cover(overlay, visible && ofPage)

    MouseArea {
        anchors.fill: parent
        enabled: overlay.blocking
        onWheel: wheel => wheel.accepted = true
    }

    Rectangle {
        anchors.centerIn: parent
        anchors.verticalCenterOffset: -overlay.offset / 2
        width: Math.max(108, label.implicitWidth + 32)
        height: 96
        radius: 10
        color: Theme.panel

        Spinner {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 18
            width: 30
            height: 30
            color: Theme.panelText
        }

        AppText {
            id: label

            anchors.horizontalCenter: parent.horizontalCenter
            y: 60
            text: overlay.text
            color: Theme.panelText
            font.pixelSize: 13
        }
    }
}
