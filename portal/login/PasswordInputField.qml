// A password with the eye that shows it.
import QtQuick
import portal

LoginInputRow {
    id: row

    property bool passwordVisible: false

    icon: "login/password"
    hidden: !passwordVisible

    IconButton {
        objectName: row.objectName + "Eye"
        anchors.verticalCenter: parent.verticalCenter
        width: 19
        height: 19
        name: row.passwordVisible ? "login/open_eye" : "login/closed_eye"
        onTapped: row.passwordVisible = !row.passwordVisible
    }
}
