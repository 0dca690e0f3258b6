import QtQuick
import portal

Page {
    id: page

    title: logic.proved ? "设置新密码" : "身份验证"
    loading: logic.busy

    Loader {
        anchors.fill: parent
        sourceComponent: page.logic.proved ? passwords : proof
    }

    Component {
        id: proof

        Column {
            NoticeBand {
                text: "请输入短信验证码。"
            }

            LabeledInputRow {
                enabled: false
                label: "手机号"
                hint: "请输入手机号"
                text: page.logic.boundPhone
            }

            CodeRow {
                id: code

                code: page.logic.code
                onWanted: page.logic.resend()

                Connections {
                    function onSent() {
                        code.field.forceActiveFocus();
                    }

                    target: page.logic
                }
            }

            Submit {
                text: "提交"
                enabled: code.text.length >= 4
                onTapped: page.logic.prove(code.text)
            }
        }
    }

    Component {
        id: passwords

        Column {
            NoticeBand {
                text: "密码由6-18位数字或字母组成。\n安全提示：新密码请勿与旧密码过于相似。"
            }

            LabeledInputRow {
                id: password

                objectName: "password"
                label: "新密码"
                labelWidth: 64
                hint: "请输入新密码"
                hidden: true
            }

            LabeledInputRow {
                id: again

                objectName: "again"
                label: "确认密码"
                labelWidth: 64
                hint: "请再次输入新密码"
                hidden: true
                showDivider: false
            }

            AppText { // once the second one is complete
                objectName: "differ"
                x: 16
                visible: again.text !== "" && again.text !== password.text && again.text.length >= password.text.length
                topPadding: 10
                text: "两次密码输入不一致，请检查后重试"
                color: Theme.warning
                font.pixelSize: 12
            }

            Submit {
                text: "确定"
                enabled: password.text.length >= 6 && password.text.length <= 18 && password.text === again.text
                onTapped: page.logic.change(password.text)
            }
        }
    }

    component Submit: Item {
        id: submit

        property alias text: button.text

        signal tapped

        width: parent.width
        height: 56

        GoldButton {
            id: button

            objectName: "submit"
            x: 16
            y: 16
            width: parent.width - 32
            height: 40
            onTapped: submit.tapped()
        }
    }
}
