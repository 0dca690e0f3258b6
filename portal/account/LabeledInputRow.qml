// A line of a form: a label, a text field, and whatever belongs at its end.
import QtQuick
import portal

Rectangle {
    id: row

    property string label
    property real labelWidth: 0 // of lines whose fields stand under each other
    property string hint
    property alias text: field.text
    property alias field: field
    property bool digits: false
    property bool hidden: false
    property int limit: 100
    property bool showDivider: true
    default property alias suffix: end.data

    implicitWidth: parent ? parent.width : 0
    implicitHeight: 48
    color: Theme.card

    AppText {
        id: label

        x: 16
        anchors.verticalCenter: parent.verticalCenter
        width: Math.max(implicitWidth, row.labelWidth)
        text: row.label
        font.pixelSize: 16
    }

    InputField {
        id: field

        objectName: row.objectName + "Text"
        anchors.left: label.right
        anchors.leftMargin: row.label === "" ? 0 : 16
        anchors.right: end.left
        height: parent.height
        hint: row.hint
        digits: row.digits
        hidden: row.hidden
        limit: row.limit
    }

    Row {
        id: end

        anchors.right: parent.right
        anchors.rightMargin: 16
        anchors.verticalCenter: parent.verticalCenter
    }

    Rectangle {
        visible: row.showDivider
        anchors.bottom: parent.bottom
        width: parent.width
        height: 1
        color: Theme.divider
    }
}
