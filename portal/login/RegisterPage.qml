import QtQuick
import portal

LoginFrame {
    id: page

    icon: "login/back"
    action: "已有账号? 登录>"
    title: logic.phoneMode ? "注册" : "用户名注册"
    subtitle: "注册登录后能使用更多服务内容"
    onActionTapped: logic.close()

    LoginForm {
        button: main

        Loader {
            id: form

            width: parent.width
            sourceComponent: page.logic.phoneMode ? byPhone : byName
        }

        Component {
            id: byPhone

            CaptchaForm {
                logic: page.logic
            }
        }

        Component {
            id: byName

            Column {
                readonly property bool complete: account.text !== "" && password.text !== "" && again.text !== ""

                function submit() {
                    page.logic.registerName(account.text, password.text, again.text);
                }

                spacing: 12

                LoginInputRow {
                    id: account

                    objectName: "account"
                    icon: "login/account"
                    hint: "请输入4-32个字符的数字和字母"
                    field.refused: "\\s"
                }

                PasswordInputField {
                    id: password

                    objectName: "password"
                    hint: "请设置6-18位字母数字组合密码"
                }

                PasswordInputField {
                    id: again

                    objectName: "again"
                    hint: "请再次输入密码"
                }
            }
        }

        LoginAgreementRow {
            logic: page.logic
        }

        LoginButton {
            id: main

            objectName: "register"
            text: "立即注册"
            enabled: form.item !== null && form.item.complete
            onTapped: {
                if (page.logic.phoneMode)
                    page.logic.registerPhone(form.item.first, form.item.second);
                else
                    form.item.submit();
            }
        }

        LoginLink {
            objectName: "mode"
            text: page.logic.phoneMode ? "用户名注册" : "手机号注册（推荐）"
            once: true
            onTapped: page.logic.switchMode()
        }
    }
}
