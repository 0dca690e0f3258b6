// Two forms behind one button, and the other ways to log in.
import QtQuick
import portal

LoginFrame {
    id: page

    loading: logic.busy
    action: logic.showOtherWays && !logic.smsMode ? "没有账号？立即注册>" : ""
    title: "登录"
    subtitle: "账号登录后能使用更多服务内容"
    onActionTapped: logic.openRegistration()

    LoginForm {
        button: main

        Loader {
            id: form

            width: parent.width
            sourceComponent: page.logic.smsMode ? byCode : byPassword
        }

        Component {
            id: byCode

            CaptchaForm {
                logic: page.logic
                preset: page.logic.account
            }
        }

        Component {
            id: byPassword

            PasswordForm {
                preset: page.logic.account
                recovers: page.logic.showOtherWays
                onForgotten: account => page.logic.forgotPassword(account)
            }
        }

        LoginAgreementRow {
            logic: page.logic
        }

        LoginButton {
            id: main

            objectName: "login"
            text: page.logic.smsMode ? "验证登录" : "登录"
            enabled: form.item !== null && form.item.complete
            onTapped: {
                if (page.logic.smsMode)
                    page.logic.loginByCode(form.item.first, form.item.second);
                else
                    page.logic.loginByPassword(form.item.first, form.item.second);
            }
        }

        Item {
            visible: page.logic.showOtherWays
            width: parent.width
            height: mode.height

            Loader {
                active: page.logic.showTouristLogin
                sourceComponent: LoginLink {
                    objectName: "guest"
                    text: "游客登录"
                    onTapped: page.logic.loginAsGuest()
                }
            }

            LoginLink {
                id: mode

                objectName: "mode"
                anchors.right: parent.right
                text: page.logic.smsMode ? "账号密码登录" : "短信验证码登录"
                once: true
                onTapped: page.logic.switchMode(form.item.first)
            }
        }
    }

    foot: Loader {
        width: parent.width
        active: page.logic.showOtherWays && (page.logic.hasOneKey || page.logic.hasWechat)
        sourceComponent: Column {
            spacing: 16

            Item {
                width: parent.width
                height: label.height

                AppText {
                    id: label

                    anchors.horizontalCenter: parent.horizontalCenter
                    text: "其他登录方式"
                    color: Theme.loginHint
                }

                Repeater {
                    model: 2

                    Rectangle {
                        required property int index

                        x: index * (parent.width - width)
                        anchors.verticalCenter: parent.verticalCenter
                        width: (parent.width - label.width) / 2 - 16
                        height: 1
                        color: Theme.loginLine
                    }
                }
            }

            Row {
                anchors.horizontalCenter: parent.horizontalCenter
                spacing: Math.max(16, parent.width - 184) // at both ends, 32 from the edge; one alone in the middle

                IconButton {
                    objectName: "onekey"
                    visible: page.logic.hasOneKey
                    width: 60
                    height: 60
                    name: "login/onekey"
                    onTapped: page.logic.loginByOneKey()
                }

                IconButton {
                    objectName: "wechat"
                    visible: page.logic.hasWechat
                    width: 60
                    height: 60
                    name: "login/wechat"
                    onTapped: page.logic.loginByWechat()
                }
            }
        }
    }
}
