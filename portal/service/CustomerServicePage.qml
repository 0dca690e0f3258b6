import QtQuick
import portal

Page {
    id: page

    title: "人工客服"

    Column {
        width: parent.width
        spacing: 8

        Contact {
            objectName: "qq"
            picture: "customer_feedback_qq"
            title: "客服QQ：" + page.logic.qq
            detail: "常见问题，在线客服帮你解决"
            warning: "防骗提示：客服号为企业号，在搜索客服QQ时请仔细甄别内容是否正确，避免上当受骗！"
            action: "联系"
            onTapped: page.logic.chat()
        }

        Contact {
            objectName: "tel"
            picture: "customer_feedback_tel"
            title: "客服电话：" + page.logic.phone
            detail: "遇到紧急问题也可拨打我们的客服电话"
            action: "复制"
            onTapped: page.logic.copyPhone()
        }
    }

    component Contact: Rectangle {
        id: contact

        property string picture
        property string title
        property string detail
        property string warning
        property string action

        signal tapped

        width: page.width
        height: facts.height + 44 + (warning === "" ? 0 : hint.height + 12)
        color: Theme.card

        SkinImage {
            x: 16
            y: 20
            width: 44
            height: 44
            name: contact.picture
        }

        Column {
            id: facts

            x: 72
            y: 22
            width: parent.width - 154
            spacing: 6

            AppText {
                width: parent.width
                text: contact.title
                color: Theme.title
                font.pixelSize: 15
                wrapMode: Text.Wrap
            }

            AppText {
                width: parent.width
                text: contact.detail
                color: Theme.hint
                font.pixelSize: 12
                wrapMode: Text.Wrap
            }
        }

        GoldButton {
            readonly property bool filled: contact.warning !== ""

            objectName: contact.objectName + "Action"
            anchors.right: parent.right
            anchors.rightMargin: 16
            y: 26
            width: 64
            height: 32
            fontSize: 14
            colors: filled ? Theme.gold : ["transparent"]
            borderColor: filled ? "transparent" : "#FCA000"
            textColor: filled ? Theme.goldText : Theme.link
            text: contact.action
            onTapped: contact.tapped()
        }

        AppText {
            id: hint

            visible: text !== ""
            x: 16
            y: facts.height + 40
            width: parent.width - 32
            text: contact.warning
            color: Theme.warning
            font.pixelSize: 12
            lines: 1.5
            wrapMode: Text.Wrap
        }
    }
}
