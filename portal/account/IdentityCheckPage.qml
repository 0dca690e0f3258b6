import QtQuick
import portal

Page {
    id: page

    title: "身份验证"

    Column {
        width: parent.width
        topPadding: 40
        spacing: 16

        SkinImage {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 80
            height: 80
            name: "ic_password_modify_notice_logo"
        }

        AppText {
            anchors.horizontalCenter: parent.horizontalCenter
            text: "身份验证"
            color: Theme.title
            font.pixelSize: 20
        }

        AppText {
            width: parent.width
            horizontalAlignment: Text.AlignHCenter
            text: "为了保护你的账号安全，需要验证你的身份，\n验证通过后即可修改密码。"
            color: Theme.hint
            lines: 1.6
        }

        Rectangle {
            x: 16
            width: parent.width - 32
            height: 72
            radius: 8
            color: Theme.card

            SkinImage {
                x: 16
                anchors.verticalCenter: parent.verticalCenter
                width: 28
                height: 28
                name: "ic_password_modify_notice_mobile"
            }

            Column {
                x: 58
                anchors.verticalCenter: parent.verticalCenter
                spacing: 4

                AppText {
                    text: "手机号验证"
                    font.pixelSize: 16
                }

                AppText {
                    text: "通过" + page.logic.boundPhone + "接收短信验证码"
                    color: Theme.hint
                    font.pixelSize: 12
                }
            }

            SkinImage {
                anchors.right: parent.right
                anchors.rightMargin: 14
                anchors.verticalCenter: parent.verticalCenter
                width: 16
                height: 16
                name: "right"
            }

            TapArea {
                objectName: "byPhone"
                onTapped: page.logic.open("/setting_reset_pwd_screen")
            }
        }
    }
}
