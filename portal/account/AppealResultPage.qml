import QtQuick
import portal

Page {
    id: page

    readonly property string happened: logic.inReview ? "申诉处理中" : "账号申诉提交成功"

    title: "账号申诉"
    bar.showBack: logic.inReview
    bar.backIcon: "close"
    bar.showDivider: true
    bar.ownBack: true
    bar.onBackTapped: {
        if (logic.inReview)
            logic.leave();
    }

    Column {
        x: 16
        width: parent.width - 32
        topPadding: 60
        spacing: 16

        Item {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 80
            height: 100

            Loader {
                width: 80
                height: 80
                sourceComponent: page.logic.inReview ? still : moving
            }
        }

        AppText {
            objectName: "state"
            anchors.horizontalCenter: parent.horizontalCenter
            text: page.logic.inReview ? "申诉处理中" : "提交成功"
            color: Theme.title
            font.pixelSize: 16
            font.weight: Font.Medium
        }

        AppText {
            width: parent.width
            text: page.happened + "，前往岑霁官网：会员中心 > 客服中心 > 进度查询，可自助查询处理进度。"
            color: Theme.hint
            lines: 1.6
            wrapMode: Text.Wrap
        }

        Column {
            width: parent.width

            Fact {
                objectName: "number"
                label: "申诉编号"
                value: page.logic.number
            }

            Fact {
                objectName: "address"
                label: page.logic.site
                value: page.logic.address
            }
        }

        Item {
            width: 1
            height: 60
        }

        GoldButton {
            objectName: "done"
            visible: !page.logic.inReview
            width: parent.width
            colors: ["transparent"]
            borderColor: "#FCA000"
            textColor: Theme.link
            text: "我知道了"
            onTapped: page.logic.leave()
        }
    }

    Component {
        id: still

        SkinImage {
            name: "ic_account_appeal_audit"
        }
    }

    Component {
        id: moving

        PlayOnce {
            name: "bonus_points/prize_get_success_icon"
        }
    }

    component Fact: Item {
        id: fact

        property string label
        property string value

        width: parent.width
        height: 52

        AppText {
            objectName: fact.objectName + "Value"
            width: parent.width
            anchors.verticalCenter: parent.verticalCenter
            text: App.styled([[fact.label + "：", Theme.hint.toString()], [fact.value, Theme.link.toString()], [" 点击复制", Theme.link.toString()]])
            textFormat: Text.StyledText
            clip: true
        }

        Rectangle {
            anchors.bottom: parent.bottom
            width: parent.width
            height: 1
            color: Theme.divider
        }

        TapArea {
            onTapped: page.logic.copy(fact.value)
        }
    }
}
