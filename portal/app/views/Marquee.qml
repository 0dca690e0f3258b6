// A line of text that moves to its end, waits, and jumps back; once or for ever.
import QtQuick
import portal

Item {
    id: marquee

    property alias text: label.text
    property alias color: label.color
    property alias font: label.font
    property real pace: 100 // this many points of text...
    property int duration: 15000 // ...take this many milliseconds
    property bool loop: true

    implicitWidth: 200
    implicitHeight: label.implicitHeight
    clip: true

    // Its length and duration follow the text, so it starts once they have settled.
    function begin() {
        run.restart();
    }

    AppText {
        id: label

        objectName: "line"
        onImplicitWidthChanged: Qt.callLater(marquee.begin)
    }

    SequentialAnimation {
        id: run

        loops: marquee.loop ? Animation.Infinite : 1

        PropertyAction {
            target: label
            property: "x"
            value: 0
        }

        NumberAnimation {
            target: label
            property: "x"
            to: -label.implicitWidth
            duration: Math.ceil(label.implicitWidth / marquee.pace * marquee.duration)
        }

        PauseAnimation {
            duration: 1500
        }

        PropertyAction {
            target: label
            property: "x"
            value: 0
        }

        PauseAnimation {
            duration: marquee.loop ? 1000 : 0
        }
    }
}
