// The frame of a notice that slides in at the top of the window, and out again when it shall leave.
import QtQuick

Rectangle {
    id: frame

    property bool leaves: false
    property bool isIn: false

    width: parent ? parent.width : 0
    color: "#E6262626"
    y: isIn && !leaves ? 0 : -height
    Component.onCompleted: isIn = true

    Behavior on y {
        enabled: frame.isIn

        NumberAnimation {
            duration: 1000
            easing.type: Easing.OutCirc
        }
    }

    MouseArea { // nothing below it hears a tap
        anchors.fill: parent
    }
}
