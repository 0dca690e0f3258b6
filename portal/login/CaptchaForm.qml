// Phone number and the code that was sent to it.
import QtQuick
import portal

Column {
    id: form

    required property var logic
    property string preset // put in when it is a phone number
    property string account // that the code is for, where it isn't the phone's
    readonly property alias first: phone.text
    readonly property alias second: code.text
    readonly property bool phoneValid: isPhone(phone.text)
    readonly property bool complete: phoneValid && code.text.length >= 5

    function isPhone(text) {
        return /^1\d{10}$/.test(text);
    }

    width: parent ? parent.width : 0
    spacing: 12
    Component.onCompleted: {
        if (isPhone(preset))
            phone.text = preset;
        phone.field.forceActiveFocus();
    }

    LoginInputRow {
        id: phone

        objectName: "phone"
        icon: "login/mobile"
        hint: "请输入11位手机号"
        digits: true
        limit: 11
    }

    LoginInputRow {
        id: code

        objectName: "code"
        icon: "login/password"
        hint: "请输入验证码"
        digits: true

        TextButton {
            objectName: "send"
            text: form.logic.captcha ? form.logic.captcha.label : ""
            color: form.phoneValid || (form.logic.captcha && form.logic.captcha.counting) ? Theme.loginGold : Theme.loginHint
            font.pixelSize: 16
            onTapped: {
                if (form.phoneValid)
                    form.logic.sendCode(phone.text, form.account);
            }
        }
    }

    Connections {
        target: form.logic.captcha
        function onSent() {
            code.field.forceActiveFocus();
        }
    }
}
