// Account and password.
import QtQuick
import portal

Column {
    id: form

    property string preset
    property bool recovers: false // offers the way to a new password
    readonly property alias first: account.text
    readonly property alias second: password.text
    readonly property bool complete: account.text !== "" && password.text !== ""

    signal forgotten(string account)

    width: parent ? parent.width : 0
    spacing: 12
    Component.onCompleted: account.text = preset

    LoginInputRow {
        id: account

        objectName: "account"
        icon: "login/account"
        hint: "请输入游戏账号"
        field.refused: "\\s" // keyboards put a blank behind a word that they propose
    }

    PasswordInputField {
        id: password

        objectName: "password"
        hint: "请输入密码"

        Rectangle {
            visible: form.recovers
            anchors.verticalCenter: parent.verticalCenter
            width: 1
            height: 16
            color: Theme.loginHint
        }

        TextButton {
            objectName: "forgot"
            visible: form.recovers
            anchors.verticalCenter: parent.verticalCenter
            text: "忘记密码?"
            color: account.text !== "" ? Theme.loginGold : Theme.loginText
            font.pixelSize: 16
            inset: 4
            onTapped: form.forgotten(account.text)
        }
    }
}
