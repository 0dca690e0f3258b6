// A text that takes taps on its whole box.
import QtQuick
import portal

Item {
    id: button

    property alias text: label.text
    property alias color: label.color
    property alias font: label.font
    property real inset: 8
    property int throttle: 0
    property alias once: area.once

    signal tapped

    implicitWidth: label.implicitWidth + 2 * inset
    implicitHeight: label.implicitHeight + 2 * inset

    AppText {
        id: label

        anchors.centerIn: parent
        width: Math.min(implicitWidth, parent.width)
        elide: Text.ElideRight
        opacity: area.pressed ? 0.6 : 1
    }

    TapArea {
        id: area

        anchors.margins: Math.min(0, button.inset - 8) // a finger needs the room
        throttle: button.throttle
        onTapped: button.tapped()
    }
}
