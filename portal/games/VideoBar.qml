// How far a video is; a drag seeks.
import QtQuick

Item {
    id: bar

    property real value: 0
    property real maximum: 1
    readonly property real part: maximum > 0 ? Math.max(0, Math.min(1, value / maximum)) : 0

    signal dragged(real value)
    signal dropped

    Rectangle {
        x: 2
        anchors.verticalCenter: parent.verticalCenter
        width: parent.width - 4
        height: 3
        radius: 1.5
        color: "#68FFFFFF"

        Rectangle {
            width: parent.width * bar.part
            height: parent.height
            radius: 1.5
            color: "#F8EA00"
        }
    }

    Rectangle {
        x: 2 + (parent.width - 4) * bar.part - width / 2
        anchors.verticalCenter: parent.verticalCenter
        width: area.pressed ? 14 : 10
        height: width
        radius: width / 2
        color: "#F8EA00"
    }

    MouseArea {
        id: area

        function tell(x) {
            bar.dragged(Math.max(0, Math.min(1, (x - 2) / (width - 4))) * bar.maximum);
        }

        anchors.fill: parent
        preventStealing: true
        onPressed: mouse => tell(mouse.x)
        onPositionChanged: mouse => tell(mouse.x)
        onReleased: bar.dropped()
        onCanceled: bar.dropped()
    }
}
