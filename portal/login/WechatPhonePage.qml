import QtQuick
import portal

LoginFrame {
    id: page

    title: "绑定关联手机号"

    LoginForm {
        button: main

        CaptchaForm {
            id: proof

            logic: page.logic
        }

        LoginButton {
            id: main

            objectName: "next"
            text: "下一步"
            enabled: proof.complete
            onTapped: page.logic.associate(proof.first, proof.second)
        }
    }
}
