// A line of text that moves to its end, waits, and jumps back; once or for ever. One that fits stands still.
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
    readonly property real hiddenWidth: label.implicitWidth - width

    implicitWidth: 200
    implicitHeight: label.implicitHeight
    clip: true
    onHiddenWidthChanged: Qt.callLater(begin)

    // Its length and duration follow the text, so it starts once they have settled.
    function begin() {
        run.stop();
        label.x = 0;
        if (hiddenWidth > 0)
            run.start();
    }

    AppText {
        id: label

        objectName: "line"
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
            to: -marquee.hiddenWidth
            duration: Math.max(0, Math.ceil(marquee.hiddenWidth / marquee.pace * marquee.duration))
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
