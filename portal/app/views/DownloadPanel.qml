// Inside a dialog: what is being downloaded, and how far. Takes no room before the download begins.
import QtQuick
import portal

Column {
    id: panel

    required property var logic // {shown, label, progress}

    visible: logic.shown
    height: visible ? implicitHeight : 0
    spacing: 8

    Item {
        width: parent.width
        height: 18

        AppText {
            text: panel.logic.label
            color: Theme.dialogText
            font.pixelSize: 12
        }

        AppText {
            objectName: "percent"
            anchors.right: parent.right
            text: Math.round(panel.logic.progress * 100) + "%"
            color: Theme.dialogText
            font.pixelSize: 12
        }
    }

    Rectangle {
        width: parent.width
        height: 4
        radius: 2
        color: Theme.dialogLine

        Rectangle {
            width: parent.width * panel.logic.progress
            height: parent.height
            radius: 2
            color: Theme.goldBottom
        }
    }
}
