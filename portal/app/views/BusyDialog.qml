// Turns until the task that opened it ends.
import QtQuick
import portal

Rectangle {
    property var logic

    width: 96
    height: 96
    radius: 10
    color: Theme.panel

    Spinner {
        anchors.centerIn: parent
        width: 32
        height: 32
        color: Theme.panelText
    }
}
