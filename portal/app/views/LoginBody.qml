// The body of a login page, below its bar. While the keyboard shows there is room to scroll the fields out from under it.
import QtQuick

Flickable {
    id: body

    property bool keyboard: Qt.inputMethod.visible

    anchors.fill: parent
    anchors.topMargin: 80
    contentHeight: parent.height * (keyboard ? 1.3 : 1) - 80
    clip: true
    boundsBehavior: Flickable.StopAtBounds
    onKeyboardChanged: {
        if (!keyboard)
            back.start();
    }

    NumberAnimation {
        id: back

        target: body
        property: "contentY"
        to: 0
        duration: 200
        easing.type: Easing.Bezier
        easing.bezierCurve: [0.25, 0.1, 0.25, 1, 1, 1]
    }
}
