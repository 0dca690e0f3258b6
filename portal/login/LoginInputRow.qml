// One line of a login form: an icon, a text field, and whatever belongs at its end.
import QtQuick
import portal

Item {
    id: row

    property string icon
    property string hint
    property alias text: field.text
    property alias field: field
    property bool digits: false
    property bool hidden: false
    property int limit: 100
    default property alias suffix: end.data

    implicitWidth: parent ? parent.width : 0
    implicitHeight: 48

    Image {
        id: icon

        anchors.verticalCenter: parent.verticalCenter
        width: 19
        height: 19
        sourceSize: Qt.size(19, 19)
        source: Skin.url(row.icon, "png", Theme.dark)
    }

    InputField {
        id: field

        objectName: row.objectName + "Text"
        anchors.left: icon.right
        anchors.leftMargin: 10
        anchors.right: end.left
        anchors.rightMargin: 8
        height: parent.height
        hint: row.hint
        hintColor: Theme.loginHint
        color: Theme.loginText
        digits: row.digits
        hidden: row.hidden
        plain: true
        limit: row.limit
    }

    Row {
        id: end

        anchors.right: parent.right
        anchors.verticalCenter: parent.verticalCenter
        spacing: 8
    }

    Rectangle {
        anchors.bottom: parent.bottom
        width: parent.width
        height: 1
        color: field.activeFocus ? Theme.loginGold : Theme.loginLine
    }
}
