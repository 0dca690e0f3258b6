import QtQuick
import portal

Page {
    id: page

    title: "账号申诉安全验证"
    bar.showDivider: true
    loading: logic.busy

    Column {
        width: parent.width
        topPadding: 20

        AppText {
            x: 16
            width: parent.width - 32
            bottomPadding: 20
            text: App.styled([["*", Theme.warning.toString()], ["为保障玩家权益，维护账号安全，需您使用刚才填写的联系手机进行安全验证，验证通过才可提交账号申诉。", Theme.hint.toString()], ["若账号已绑定安全手机，申诉提交后将同步发送提醒短信至对应安全手机。", Theme.title.toString(), true]])
            textFormat: Text.StyledText
            lines: 1.6
            wrapMode: Text.Wrap
        }

        LabeledInputRow {
            enabled: false
            label: "手机号码"
            text: page.logic.phone
        }

        CodeRow {
            id: code

            code: page.logic.code
            onWanted: page.logic.sendCode()

            Connections {
                function onSent() {
                    code.field.forceActiveFocus();
                }

                target: page.logic
            }
        }

        Item {
            width: 1
            height: 32
        }

        GoldButton {
            objectName: "submit"
            x: 16
            width: parent.width - 32
            height: 46
            throttle: 2000
            text: "提交"
            enabled: code.text.length >= 4
            onTapped: page.logic.hand(code.text)
        }
    }
}
