// One line for a device's name: letters, digits and Chinese characters, eight at most.
import QtQuick
import portal

Rectangle {
    id: box

    required property var logic

    implicitHeight: 44
    height: 44
    radius: 6
    color: "transparent"
    border.color: Theme.dialogLine

    InputField {
        id: input

        objectName: "deviceName"
        x: 12
        width: parent.width - 56
        height: parent.height
        limit: 8
        refused: "[^a-zA-Z0-9一-龥]"
        clears: true
        color: Theme.dialogTitle
        text: box.logic.name
        onEdited: box.logic.name = text
    }

    AppText {
        anchors.right: parent.right
        anchors.rightMargin: 12
        anchors.verticalCenter: parent.verticalCenter
        text: input.text.length + "/8"
        color: Theme.dialogLink
        font.pixelSize: 12
    }
}
