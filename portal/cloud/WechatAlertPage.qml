import QtQuick
import portal

Rectangle {
    id: page

    required property var logic
    readonly property bool unlocked: logic.bound && logic.followed
    readonly property string unknown: logic.status === 0 ? "查询中" : logic.status === 3 ? "重新加载" : ""

    color: Theme.page

    SkinImage {
        width: parent.width
        height: 260
        name: "play_games/bg_wechat_alert"
    }

    SkinImage {
        anchors.horizontalCenter: parent.horizontalCenter
        y: 100
        width: 90
        height: 90
        name: "play_games/icon_wechat_alert_wechat"
        opacity: scroll.contentY <= 10 ? 1 : 0

        Behavior on opacity {
            NumberAnimation {
                duration: 300
            }
        }
    }

    Flickable {
        id: scroll

        objectName: "alerts"
        anchors.fill: parent
        anchors.topMargin: bar.height
        contentHeight: cards.height + 130
        clip: true

        Column {
            id: cards

            x: 12
            y: 116
            width: parent.width - 24
            spacing: 12

            Card {
                title: "设置微信提醒步骤"

                Step {
                    number: 1
                    text: "绑定微信"
                    detail: page.logic.bound ? "若想解绑请前往公众号" : ""
                    done: page.logic.bound
                    action: page.unknown || (done ? "已绑定微信" : "去绑定")
                    onTapped: page.logic.bind()
                }

                Step {
                    number: 2
                    text: App.styled([["关注"], ["“岚澈云助手”", Theme.dark ? "#FF8A3D" : "#B84A00"], ["公众号"]])
                    done: page.logic.followed
                    action: page.unknown || (done ? "已关注" : "复制公众号并关注")
                    onTapped: page.logic.follow()
                }
            }

            Card {
                title: "设置微信提醒成功"
                detail: "可及时收到以下通知"

                Repeater {
                    model: ["云挂机异常掉线实时提醒", "云挂机长时间无收益提醒", "挂机死亡掉落提醒"]

                    Item {
                        id: alert

                        required property int index
                        required property string modelData

                        width: parent.width
                        height: 40

                        AppText {
                            anchors.verticalCenter: parent.verticalCenter
                            text: alert.modelData
                        }

                        Row {
                            anchors.right: parent.right
                            anchors.verticalCenter: parent.verticalCenter
                            spacing: 4

                            SkinImage {
                                anchors.verticalCenter: parent.verticalCenter
                                width: 14
                                height: 14
                                name: page.unlocked ? "play_games/icon_wechat_alert_top_view_unlock" : "play_games/icon_wechat_alert_top_view_lock"
                            }

                            AppText {
                                objectName: "alert" + alert.index
                                text: page.unlocked ? "已解锁" : "未解锁"
                                color: page.unlocked ? Theme.link : Theme.text
                                font.pixelSize: 12
                            }
                        }
                    }
                }
            }
        }
    }

    TitleBar {
        id: bar

        width: parent.width
        logic: page.logic
        title: "设置微信提醒"
        color: "transparent"
    }

    component Card: Rectangle {
        id: card

        property string title
        property string detail
        default property alias content: rows.data

        width: cards.width
        height: rows.height + 66
        radius: 10
        color: Theme.card

        AppText {
            id: heading

            x: 14
            y: 14
            text: card.title
            color: Theme.title
            font.pixelSize: 16
            font.bold: true
        }

        AppText {
            anchors.left: heading.right
            anchors.leftMargin: 8
            anchors.baseline: heading.baseline
            text: card.detail
            color: Theme.hint
            font.pixelSize: 12
        }

        Column {
            id: rows

            x: 14
            y: 48
            width: parent.width - 28
        }
    }

    component Step: Item {
        id: step

        property int number
        property string text
        property string detail
        property string action
        property bool done: false

        signal tapped

        width: parent.width
        height: 62

        Rectangle {
            anchors.verticalCenter: parent.verticalCenter
            width: 20
            height: 20
            radius: 10
            color: step.done ? Theme.loginGold : Theme.chip

            AppText {
                anchors.centerIn: parent
                text: step.number
                color: step.done ? Theme.goldText : Theme.text
                font.pixelSize: 12
            }
        }

        Column {
            x: 30
            anchors.verticalCenter: parent.verticalCenter
            spacing: 3

            Text {
                width: button.x - 38
                text: step.text
                textFormat: Text.StyledText
                wrapMode: Text.Wrap
                color: Theme.text
                font.pixelSize: 14
            }

            AppText {
                visible: text !== ""
                text: step.detail
                color: Theme.hint
                font.pixelSize: 11
            }
        }

        GoldButton {
            id: button

            objectName: "step" + step.number
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            width: step.number === 1 ? 92 : 134
            height: 32
            fontSize: 12
            colors: step.done ? [Theme.chip] : Theme.gold
            textColor: step.done ? Theme.text : Theme.goldText
            text: step.action
            onTapped: step.tapped()
        }
    }
}
