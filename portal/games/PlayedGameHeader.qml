import QtQuick
import portal

Rectangle {
    id: row

    required property var model
    property bool editing: false

    signal toggled
    signal ticked

    color: Theme.card

    TapArea {
        objectName: "game"
        once: true
        onTapped: row.toggled()
    }

    IconButton {
        id: tick

        objectName: "tick"
        x: 14
        anchors.verticalCenter: parent.verticalCenter
        visible: row.editing
        width: row.editing ? 16 : 0
        height: 16
        name: row.model.selected ? "user_delete_manage_check" : "user_delete_manage_uncheck"
        once: true
        onTapped: row.ticked()
    }

    SkinImage {
        id: icon

        anchors.left: tick.right
        anchors.leftMargin: row.editing ? 14 : 0
        anchors.verticalCenter: parent.verticalCenter
        width: 40
        height: 40
        name: row.model.icon
    }

    Column {
        anchors.left: icon.right
        anchors.leftMargin: 10
        anchors.right: arrow.left
        anchors.rightMargin: 8
        anchors.verticalCenter: parent.verticalCenter
        spacing: 3

        AppText {
            width: parent.width
            text: row.model.title
            color: Theme.title
            font.pixelSize: 15
            elide: Text.ElideRight
        }

        AppText {
            visible: text !== ""
            text: row.model.detail
            color: Theme.hint
            font.pixelSize: 12
        }
    }

    SkinImage {
        id: arrow

        anchors.right: parent.right
        anchors.rightMargin: 14
        anchors.verticalCenter: parent.verticalCenter
        width: 18
        height: 18
        name: row.model.expanded ? "played_arrow_down" : "played_arrow_right"
    }

    Rectangle {
        anchors.bottom: parent.bottom
        width: parent.width
        height: 1
        color: Theme.divider
    }
}
