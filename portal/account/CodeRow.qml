// The line of a form for a code by SMS, with the button that sends one.
import QtQuick
import portal

LabeledInputRow {
    id: row

    required property var code // an SmsCode
    property bool allowed: true // what else it takes to send one

    signal wanted

    objectName: "code"
    label: "验证码"
    hint: "请输入验证码"
    digits: true
    limit: 6
    showDivider: false

    TextButton {
        objectName: "send"
        text: row.code.label
        color: row.allowed && row.code.ready ? Theme.link : Theme.hint
        onTapped: {
            if (row.allowed)
                row.wanted();
        }
    }
}
