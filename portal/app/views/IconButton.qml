// A picture that takes taps and double taps.
import QtQuick
import portal

SkinImage {
    id: button

    property int throttle: 0
    property alias once: area.once

    signal tapped
    signal doubleTapped

    TapArea {
        id: area

        anchors.margins: -8
        throttle: button.throttle
        onTapped: button.tapped()
        onDoubleClicked: { // comes in place of the second click
            accept();
            button.doubleTapped();
        }
    }
}
