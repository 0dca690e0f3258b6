// Scrolls a long text or view, with a thin thumb at its right.
import QtQuick

Item {
    id: body

    property real thumbHeight: 0 // 0 for none
    default property alias content: inside.data

    Flickable {
        id: view

        objectName: "scroll"
        width: body.width - 8
        height: body.height
        contentHeight: inside.childrenRect.height
        clip: true
        boundsBehavior: Flickable.StopAtBounds

        Item {
            id: inside

            width: parent.width
        }
    }

    Rectangle {
        visible: body.thumbHeight > 0 && view.contentHeight > view.height
        anchors.right: parent.right
        y: (body.height - height) * Math.max(0, Math.min(1, view.contentY / Math.max(1, view.contentHeight - view.height)))
        width: 3
        height: Math.max(12, Math.min(body.thumbHeight, body.height))
        radius: 1.5
        color: "#CCCCCC"
    }
}
