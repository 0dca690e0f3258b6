// The frame of a bottom sheet. With `drags` it closes when it is pulled down.
import QtQuick
import portal

Rectangle {
    id: sheet

    required property var logic
    property string title
    property bool drags: false
    default property alias content: body.data

    implicitWidth: parent ? parent.width : 0
    implicitHeight: body.childrenRect.height + body.y + 24
    radius: 16
    color: Theme.card

    transform: Translate {
        id: shift
    }

    Rectangle { // square at the screen's edge
        anchors.bottom: parent.bottom
        width: parent.width
        height: 16
        color: parent.color
    }

    MouseArea {
        property real start

        width: parent.width
        height: sheet.drags ? parent.height : 0
        onPressed: mouse => start = mouse.y
        onPositionChanged: mouse => shift.y = Math.max(0, shift.y + mouse.y - start)
        onReleased: {
            if (shift.y > sheet.height / 4)
                sheet.logic.close();
            else
                back.start();
        }
    }

    NumberAnimation {
        id: back

        target: shift
        property: "y"
        to: 0
        duration: 200
    }

    AppText {
        anchors.horizontalCenter: parent.horizontalCenter
        y: 18
        visible: text !== ""
        text: sheet.title
        color: Theme.title
        font.pixelSize: 17
        font.bold: true
    }

    Item {
        id: body

        x: 16
        y: sheet.title === "" ? 20 : 56
        width: parent.width - 32
        height: childrenRect.height
    }
}
