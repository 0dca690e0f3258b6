import QtQuick
import portal

LoginFrame {
    id: page

    icon: "login/back"
    title: "密码找回"
    subtitle: "账户名：" + logic.account

    LoginForm {
        button: main

        CaptchaForm {
            id: proof

            logic: page.logic
            preset: page.logic.account
            account: page.logic.account
        }

        PasswordInputField {
            id: password

            objectName: "password"
            hint: "请设置新的登录密码"
        }

        LoginButton {
            id: main

            objectName: "change"
            text: "确定"
            enabled: proof.complete && password.text !== ""
            onTapped: page.logic.change(proof.second, password.text)
        }
    }
}
