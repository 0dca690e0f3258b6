// Takes taps on its whole area. With `throttle` a tap counts only so many milliseconds after the last throttled one.
import QtQuick
import portal

MouseArea {
    id: area

    property int throttle: 0
    property bool once: false // two quick taps are one: for what the second one would turn back

    property point start // where the finger came down

    signal tapped

    function accept() {
        if (App.isMeant(area, start, once) && (throttle === 0 || App.acceptTap(throttle)))
            tapped();
    }

    anchors.fill: parent
    onPressed: mouse => start = Qt.point(mouse.x, mouse.y)
    onClicked: mouse => {
        const slip = 20; // a thumb's; more is a swipe, also where nothing moves with it
        if (Math.hypot(mouse.x - start.x, mouse.y - start.y) < slip)
            accept();
    }
}
