import QtQuick
import portal

Rectangle {
    id: page

    required property var logic

    color: Theme.page

    LoginTopBar {
        width: parent.width
        onIconTapped: page.logic.close()
    }

    LoginBody {
        objectName: "body"

        Column {
            x: 24
            y: 40
            width: parent.width - 48
            spacing: 24

            LoginTitle {
                title: "登录"
                subtitle: "账号登录后能使用更多服务内容"
            }

            Rectangle {
                width: parent.width
                height: 48
                radius: 8
                color: Theme.card

                TextInput {
                    id: account

                    objectName: "account"
                    anchors.fill: parent
                    anchors.margins: 12
                    verticalAlignment: TextInput.AlignVCenter
                    color: Theme.text
                    font.pixelSize: 16
                    clip: true
                    focus: true
                    text: page.logic.userName
                    onAccepted: page.logic.submit(text)
                }

                AppText {
                    x: 12
                    anchors.verticalCenter: parent.verticalCenter
                    visible: account.text === ""
                    color: Theme.hint
                    font.pixelSize: 16
                    text: "请输入账号"
                }
            }

            GoldButton {
                objectName: "login"
                width: parent.width
                height: 46
                text: "登录"
                enabled: account.text.trim() !== ""
                throttle: 2000
                onTapped: page.logic.submit(account.text)
            }
        }
    }
}
