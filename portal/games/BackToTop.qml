// Comes up once the list was scrolled, unless it is being refreshed.
import QtQuick
import portal

IconButton {
    id: button

    required property Flickable view
    required property var logic
    readonly property bool shown: view.contentY - view.originY > 75 && logic.header !== ListLogic.Refreshing

    objectName: "toTop"
    anchors.right: parent.right
    anchors.rightMargin: 10
    y: parent.height - (shown ? height + 10 : 0)
    visible: y < parent.height
    width: 49
    height: 58.5
    name: "qwy_back_to_top"
    onTapped: back.start()

    Behavior on y {
        NumberAnimation {
            duration: 200
        }
    }

    NumberAnimation {
        id: back

        target: button.view
        property: "contentY"
        to: button.view.originY - button.view.topMargin
        duration: 200
        easing.type: Easing.OutQuad
    }
}
