// A page with a form in cards. When the keyboard comes for `lastField`, the form scrolls so that it stays in sight.
import QtQuick
import portal

Page {
    id: page

    property Item lastField: null
    property alias spacing: rows.spacing
    default property alias form: rows.data
    readonly property bool makesRoom: Qt.inputMethod.visible && lastField !== null && lastField.activeFocus

    loading: logic.busy

    Flickable {
        id: view

        objectName: "form"
        anchors.fill: parent
        contentHeight: rows.height + (page.makesRoom ? 200 : 24)
        boundsBehavior: Flickable.StopAtBounds

        Column {
            id: rows

            width: parent.width
            spacing: 8
        }
    }

    Timer {
        running: page.makesRoom
        interval: 80
        onTriggered: view.contentY = Math.max(0, view.contentHeight - view.height)
    }
}
