// Whether an order is paid, and what was ordered.
import QtQuick
import portal

Page {
    id: page

    readonly property bool paid: logic.result === 0
    readonly property bool failed: logic.result === 1
    readonly property bool unknown: logic.result === 2

    title: "账单详情"
    bar.ownBack: true
    bar.onBackTapped: logic.leave()

    Flickable {
        anchors.fill: parent
        visible: page.logic.status === PageLogic.Success
        contentHeight: rows.height + 24
        boundsBehavior: Flickable.StopAtBounds

        Column {
            id: rows

            width: parent.width
            spacing: 8

            Rectangle {
                width: parent.width
                height: 178
                color: Theme.card

                SkinImage {
                    anchors.horizontalCenter: parent.horizontalCenter
                    y: 24
                    width: 60
                    height: 60
                    name: "play_games/order_pay_" + ["success", "failed", "unknown"][page.logic.result]
                }

                AppText {
                    objectName: "result"
                    anchors.horizontalCenter: parent.horizontalCenter
                    y: 94
                    text: ["付款成功", "付款失败", "支付中..."][page.logic.result]
                    font.pixelSize: 16
                }

                AppText {
                    objectName: "paid"
                    anchors.horizontalCenter: parent.horizontalCenter
                    y: 124
                    text: page.logic.money
                    color: Theme.title
                    font.pixelSize: 24
                    font.bold: true
                }
            }

            Rectangle {
                visible: page.logic.known
                width: parent.width
                height: facts.height + 28
                color: Theme.card

                Column {
                    id: facts

                    x: 16
                    y: 14
                    width: parent.width - 32
                    spacing: 12

                    Repeater {
                        model: page.logic.facts

                        Item {
                            id: fact

                            required property int index
                            required property var modelData

                            width: parent.width
                            height: 20

                            AppText {
                                text: fact.modelData[0]
                                color: Theme.hint
                            }

                            AppText {
                                objectName: "fact" + fact.index
                                x: 90
                                width: parent.width - 90
                                text: fact.modelData[1]
                                elide: Text.ElideRight
                            }
                        }
                    }
                }
            }

            Rectangle {
                visible: page.unknown
                width: parent.width
                height: 66
                color: Theme.card

                AppText {
                    objectName: "advice"
                    x: 16
                    anchors.verticalCenter: parent.verticalCenter
                    text: page.logic.known ? "1. 如已支付成功，请点击“已完成支付”\n2. 如未支付成功，请点击“重新支付”" : "如已支付成功，请点击“已完成支付”"
                    color: Theme.hint
                    lines: 1.5
                    font.pixelSize: 12
                }
            }

            Item {
                width: 1
                height: 12
            }

            GoldButton {
                objectName: "act"
                x: 16
                width: parent.width - 32
                text: ["确认", "重新支付", "已完成支付"][page.logic.result]
                onTapped: page.logic.act()
            }

            GoldButton {
                objectName: "payAgain"
                visible: page.unknown && page.logic.known
                x: 16
                width: parent.width - 32
                colors: ["transparent"]
                borderColor: "#FCA000"
                textColor: "#FCA000"
                text: "重新支付"
                onTapped: page.logic.payAgain()
            }
        }
    }

    LoadingOverlay {
        loading: page.logic.status === PageLogic.Loading
        text: "支付状态获取中"
    }
}
