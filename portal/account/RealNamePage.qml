import QtQuick
import portal

Page {
    id: page

    title: "实名认证"
    loading: logic.busy
    loadingText: "请稍后..."

    Column {
        width: parent.width

        Rectangle {
            width: parent.width
            height: notice.height + 20
            color: Theme.cardWarm

            AppText {
                id: notice

                x: 16
                y: 10
                width: parent.width - 32
                text: "仅用于判断您是否满足游戏、评价、充值等服务的要求，不会用于其他用途，请您放心进行填写。"
                color: Theme.ticker
                font.pixelSize: 12
                lines: 1.5
                wrapMode: Text.Wrap
            }
        }

        Item {
            width: 1
            height: 8
        }

        LabeledInputRow {
            id: name

            objectName: "name"
            label: "真实姓名"
            hint: "请输入真实姓名"
        }

        LabeledInputRow {
            id: card

            objectName: "card"
            label: "身份证号"
            hint: "请输入身份证号"
            limit: 18
            field.refused: "\\s"
            field.plain: true
            showDivider: false
        }

        AppText {
            x: 16
            topPadding: 16
            width: parent.width - 32
            text: "※为响应《国家新闻出版署关于防止未成年人沉迷网络游戏的通知》和《互联网跟帖评论服务》，需要认证您的真实身份信息。\n※请使用真实姓名及有效身份证号码进行实名信息提交\n※身份信息提交后不可进行修改\n※有意填写非本人身份信息者，被发现将对账号进行封禁处理"
            color: Theme.hint
            font.pixelSize: 12
            lines: 1.6
            wrapMode: Text.Wrap
        }

        Item {
            width: 1
            height: 24
        }

        GoldButton {
            objectName: "submit"
            x: 16
            width: parent.width - 32
            text: "提交"
            enabled: name.text !== "" && card.text.length === 18
            onTapped: page.logic.submit(name.text, card.text)
        }
    }
}
