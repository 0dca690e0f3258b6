// Takes taps on its whole area. With `throttle` a tap counts only so many milliseconds after the last throttled one.
import QtQuick
import portal

MouseArea {
    id: area

    property int throttle: 0

    signal tapped

    function accept() {
        if (throttle === 0 || App.acceptTap(throttle))
            tapped();
    }

    anchors.fill: parent
    onClicked: accept()
}
