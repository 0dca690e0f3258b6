import QtQuick
import portal

Page {
    id: page

    title: logic.binds ? "绑定手机" : "解绑手机"
    loading: logic.busy
    loadingText: "请稍后..."

    Column {
        width: parent.width

        NoticeBand {
            visible: !page.logic.binds
            text: "注意：解绑手机后无法通过该手机号找回密码，请及时绑定新手机号。"
        }

        Item {
            visible: page.logic.binds
            width: 1
            height: 8
        }

        LabeledInputRow {
            id: phone

            objectName: "phone"
            enabled: page.logic.binds
            label: "手机号"
            hint: "请输入11位手机号"
            digits: page.logic.binds
            limit: 11
            Component.onCompleted: {
                if (page.logic.binds)
                    field.forceActiveFocus();
                else
                    text = page.logic.boundPhone;
            }
        }

        CodeRow {
            id: code

            code: page.logic.code
            allowed: !page.logic.binds || /^1\d{10}$/.test(phone.text)
            onWanted: page.logic.sendCode(phone.text)
        }

        Item {
            width: 1
            height: 24
        }

        GoldButton {
            objectName: "submit"
            x: 16
            width: parent.width - 32
            height: 46
            throttle: 2000
            text: page.logic.binds ? "绑定手机" : "确定解绑"
            enabled: (!page.logic.binds || phone.text.length === 11) && code.text.length === 5
            onTapped: page.logic.change(phone.text, code.text)
        }

        TextButton {
            objectName: "service"
            visible: !page.logic.binds
            anchors.horizontalCenter: parent.horizontalCenter
            text: "绑定手机3天后，可进行解绑；若无法解绑，请联系客服 >"
            color: Theme.hint
            font.pixelSize: 12
            onTapped: page.logic.open("/contact_screen")
        }
    }
}
