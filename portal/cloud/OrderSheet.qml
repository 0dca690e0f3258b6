// The order once more, and how to pay for it.
import QtQuick
import portal

Rectangle {
    id: sheet

    required property var logic

    implicitWidth: parent ? parent.width : 0
    implicitHeight: (parent ? parent.height : 844) * 0.8
    radius: 8
    color: Theme.page

    AppText {
        anchors.horizontalCenter: parent.horizontalCenter
        y: 18
        text: sheet.logic.title
        color: Theme.title
        font.pixelSize: 17
        font.bold: true
    }

    IconButton {
        objectName: "leaveOrder"
        anchors.right: parent.right
        anchors.rightMargin: 16
        y: 18
        width: 20
        height: 20
        name: "ic_share_close"
        onTapped: sheet.logic.leave()
    }

    AppText {
        objectName: "money"
        anchors.horizontalCenter: parent.horizontalCenter
        y: 52
        text: "￥" + sheet.logic.money
        color: Theme.price
        font.pixelSize: 30
        font.bold: true
    }

    Flickable {
        y: 104
        width: parent.width
        height: parent.height - y - foot.height
        clip: true
        contentHeight: cards.height + 12
        boundsBehavior: Flickable.StopAtBounds

        Column {
            id: cards

            x: 12
            width: parent.width - 24
            spacing: 10

            Card {
                AppText {
                    visible: sheet.logic.upgrades
                    text: "确认订单信息"
                    font.bold: true
                }

                Repeater {
                    model: sheet.logic.facts

                    Item {
                        id: fact

                        required property int index
                        required property var modelData

                        width: parent.width
                        height: Math.max(20, value.height)

                        AppText {
                            text: fact.modelData[0]
                            color: Theme.hint
                        }

                        AppText {
                            id: value

                            objectName: "fact" + fact.index
                            x: 80
                            width: parent.width - 80
                            horizontalAlignment: Text.AlignRight
                            text: fact.modelData[1]
                            color: fact.modelData[2] ? Theme.warning : Theme.text
                            font.bold: fact.index === 0
                            wrapMode: Text.Wrap
                        }
                    }
                }
            }

            Card {
                AppText {
                    text: "选择支付方式"
                    font.bold: true
                }

                Repeater {
                    model: sheet.logic.channels

                    Item {
                        id: way

                        required property int modelData

                        width: parent.width
                        height: 40

                        SkinImage {
                            anchors.verticalCenter: parent.verticalCenter
                            width: 26
                            height: 26
                            name: "play_games/ic_pay_type_" + (way.modelData === 0 ? "alipay" : "wechat")
                        }

                        AppText {
                            x: 36
                            anchors.verticalCenter: parent.verticalCenter
                            text: way.modelData === 0 ? "支付宝" : "微信"
                        }

                        SkinImage {
                            anchors.right: parent.right
                            anchors.verticalCenter: parent.verticalCenter
                            width: 18
                            height: 18
                            name: "play_games/pay_item_select" + (way.modelData === sheet.logic.channel ? "ed" : "")
                        }

                        TapArea {
                            objectName: "channel" + way.modelData
                            onTapped: sheet.logic.channel = way.modelData
                        }
                    }
                }
            }

            AppText {
                objectName: "agreement"
                text: App.styled([["购买前请阅读"], ["《云挂机服务协议》", "#FCA000"]])
                textFormat: Text.StyledText
                color: Theme.hint
                font.pixelSize: 12

                TapArea {
                    onTapped: sheet.logic.showAgreement()
                }
            }
        }
    }

    Rectangle {
        id: foot

        anchors.bottom: parent.bottom
        width: parent.width
        height: sheet.logic.upgrades ? 150 : 118
        color: Theme.card

        Line {
            label: "交易保障"
            value: "不可退"

            SkinImage {
                anchors.right: parent.right
                anchors.rightMargin: 14
                anchors.verticalCenter: parent.verticalCenter
                width: 14
                height: 14
                name: "right"
            }

            TapArea {
                objectName: "guarantee"
                onTapped: sheet.logic.showGuarantee()
            }
        }

        Line {
            visible: sheet.logic.upgrades
            y: 32
            label: "设备剩余时长"
            value: sheet.logic.timeLeft
            valueColor: Theme.warning
        }

        GoldButton {
            objectName: "confirmOrder"
            x: 16
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 22
            width: parent.width - 32
            throttle: 2000
            text: "同意协议并支付"
            onTapped: sheet.logic.confirm()
        }
    }

    LoadingOverlay {
        loading: sheet.logic.status !== PageLogic.Success
    }

    component Card: Rectangle {
        default property alias content: inside.data

        width: cards.width
        height: inside.height + 24
        radius: 8
        color: Theme.card

        Column {
            id: inside

            x: 12
            y: 12
            width: parent.width - 24
            spacing: 10
        }
    }

    component Line: Item {
        id: line

        property string label
        property string value
        property color valueColor: Theme.hint

        width: parent.width
        height: 36

        AppText {
            x: 16
            anchors.verticalCenter: parent.verticalCenter
            text: line.label
        }

        AppText {
            anchors.right: parent.right
            anchors.rightMargin: 32
            anchors.verticalCenter: parent.verticalCenter
            text: line.value
            color: line.valueColor
        }
    }
}
