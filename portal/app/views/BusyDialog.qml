// Turns until the task that opened it ends.
import QtQuick
import portal

Rectangle {
    id: dialog

    required property var logic
    readonly property bool speaks: logic.text !== ""

    width: Math.max(96, label.implicitWidth + 32)
    height: 96
    radius: 10
    color: Theme.panel
    Component.onCompleted: App.waiting.cover(dialog, true)

    Spinner {
        anchors.horizontalCenter: parent.horizontalCenter
        y: dialog.speaks ? 18 : 32
        width: 32
        height: 32
        color: Theme.panelText
    }

    AppText {
        id: label

        anchors.horizontalCenter: parent.horizontalCenter
        y: 62
        text: dialog.logic.text
        color: Theme.panelText
        font.pixelSize: 13
    }
}
