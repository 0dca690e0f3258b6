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

    SkinImage {
        id: icon

        anchors.verticalCenter: parent.verticalCenter
        width: 19
        height: 19
        name: row.icon
    }

    TextInput {
        id: field

        objectName: row.objectName + "Text"
        anchors.left: icon.right
        anchors.leftMargin: 10
        anchors.right: end.left
        anchors.rightMargin: 8
        height: parent.height
        verticalAlignment: TextInput.AlignVCenter
        clip: true
        selectByMouse: true
        color: Theme.loginText
        font.pixelSize: 16
        echoMode: row.hidden ? TextInput.Password : TextInput.Normal
        passwordCharacter: "•"
        inputMethodHints: row.digits ? Qt.ImhDigitsOnly : row.hidden ? Qt.ImhSensitiveData : Qt.ImhNoAutoUppercase
        onTextEdited: {
            const kept = (row.digits ? text.replace(/[^0-9]/g, "") : text).slice(0, row.limit);
            if (kept !== text)
                text = kept;
        }

        AppText {
            anchors.verticalCenter: parent.verticalCenter
            width: parent.width
            visible: field.text === "" && field.preeditText === ""
            text: row.hint
            color: Theme.loginHint
            font.pixelSize: 16
            elide: Text.ElideRight
        }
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
