// An arc that grows to a full ring, again and again.
import QtQuick
import portal

Canvas {
    id: ring

    property color color: Theme.dark ? "#4B9FFF" : "#0D68C4"
    property real sweep: 0

    onSweepChanged: requestPaint()
    onPaint: {
        const context = getContext("2d");
        context.reset();
        context.lineWidth = 2.5;
        context.strokeStyle = color;
        context.arc(width / 2, height / 2, width / 2 - 1.5, Math.PI / 2, Math.PI / 2 + sweep);
        context.stroke();
    }

    NumberAnimation on sweep {
        running: ring.visible
        from: 0
        to: 2 * Math.PI
        duration: 2000
        loops: Animation.Infinite
    }
}
