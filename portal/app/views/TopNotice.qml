// The frame of a notice under the title bar, which stays free for the way back.
import QtQuick

Rectangle {
    id: frame

    property bool leaves: false
    property bool isIn: false

    x: 12
    y: 99
    width: parent ? parent.width - 2 * x : 0
    radius: 8
    color: "#262626"
    border.color: "#4DFFFFFF" // a dark page lies under it, too
    enabled: !leaves
    opacity: isIn && !leaves ? 1 : 0
    Component.onCompleted: isIn = true

    Behavior on opacity {
        NumberAnimation {
            duration: 300
        }
    }

    MouseArea { // nothing below it hears a tap
        anchors.fill: parent
    }
}
