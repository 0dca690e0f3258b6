import QtQuick
import portal

Page {
    id: page

    readonly property var order: logic.order
    readonly property bool isGoods: order.commodityType === 1
    readonly property bool isDevice: order.commodityType === 5
    readonly property bool isCoupon: order.commodityType === 6
    readonly property bool isSent: isGoods && order.courierNumber !== ""
    readonly property bool waits: !isGoods && !isDevice && order.receiveType === 1
    readonly property bool isPaid: !waits && order.commodityType === 3

    title: "订单详情"
    loading: logic.status === PageLogic.Loading

    Flickable {
        anchors.fill: parent
        visible: page.logic.status === PageLogic.Success
        contentHeight: rows.height + 32
        boundsBehavior: Flickable.StopAtBounds

        Column {
            id: rows

            y: 8
            width: parent.width
            spacing: 8

            Card {
                Line {
                    picture: page.isDevice || page.isCoupon ? "bonus_points/order_detail_could_games_goods_address_icon" : "bonus_points/order_detail_address_icon"
                    text: (page.isDevice || page.isCoupon ? "账号：" : "") + page.order.userName + (page.isDevice ? "" : "  " + page.order.phone)
                    detail: page.isDevice ? "设备选择：" + page.order.address : page.isCoupon ? "充值券流水号：" + page.order.couponOrderId : page.order.address
                }
            }

            Card {
                Item {
                    width: parent.width
                    height: 50

                    NetImage {
                        width: 50
                        height: 50
                        radius: 4
                        placeholder: "bonus_points/ad_picture_placeholder_light"
                        error: "bonus_points/ad_picture_placeholder_light"
                        url: page.order.commodityImage

                        TapArea {
                            onTapped: page.logic.preview()
                        }
                    }

                    Column {
                        x: 60
                        width: parent.width - 60
                        anchors.verticalCenter: parent.verticalCenter
                        spacing: 4

                        AppText {
                            width: parent.width
                            text: page.order.commodityName
                            elide: Text.ElideRight
                        }

                        AppText {
                            objectName: "received"
                            visible: page.order.receiveType === 3 && !page.isCoupon
                            text: "领取成功"
                            color: Theme.dark ? "#6DD400" : "#3E8A00"
                            font.pixelSize: 12
                        }
                    }
                }

                Fact {
                    visible: page.logic.type !== 3
                    label: "消费积分"
                    value: page.order.scoreValue
                }

                Fact {
                    objectName: "number"
                    label: "流水号"
                    value: page.order.orderId
                    copies: "流水号复制成功"
                }

                Fact {
                    visible: page.logic.type !== 3
                    label: page.logic.type === 2 ? "兑换时间" : "中奖时间"
                    value: page.order.createTime
                }

                Fact {
                    label: "领取时间"
                    value: page.order.receiveTime
                }
            }

            Card {
                visible: page.isGoods || page.waits || page.isPaid

                Line {
                    objectName: "delivery"
                    picture: page.waits ? "bonus_points/order_detail_wechat_icon" : "bonus_points/order_detail_logistics_icon"
                    text: page.waits ? "微信专属客服kefu_wechat" : page.isPaid ? "交易单号 " + page.order.courierNumber : page.isSent ? page.order.courierCompany + " " + page.order.courierNumber : "预计15个工作日内发货"
                    detail: page.waits ? "请打开微信，添加专属客服。成功添加专属客服后，发送当前页面截图进行领取～" : page.isPaid ? "可打开微信，进入【我-服务-钱包-账单】查询～" : page.isSent ? "可复制订单编号前往快递官方网站查询～" : ""
                    copies: page.waits || page.isSent
                    onCopied: page.waits ? page.logic.copyService() : page.logic.copy(page.order.courierNumber, "快递单号复制成功")

                    TapArea {
                        enabled: page.waits
                        onTapped: page.logic.copyService()
                    }
                }
            }

            Item {
                visible: page.waits
                width: parent.width
                height: 68

                GoldButton {
                    objectName: "savePage"
                    x: 16
                    y: 17
                    width: parent.width - 32
                    fontSize: 15
                    throttle: 2000
                    text: "保存截图"
                    onTapped: page.logic.savePage(page)
                }
            }
        }
    }

    EmptyView {
        anchors.horizontalCenter: parent.horizontalCenter
        y: 120
        visible: page.logic.status === PageLogic.Error
        text: "暂无数据"
        action: "重新加载"
        onTapped: page.logic.load()
    }

    component Card: Rectangle {
        default property alias content: inside.data

        width: rows.width
        height: inside.height + 24
        color: Theme.card

        Column {
            id: inside

            x: 16
            y: 12
            width: parent.width - 32
            spacing: 6
        }
    }

    component Line: Item {
        id: line

        property string picture
        property string text
        property string detail
        property bool copies: false

        signal copied

        width: parent.width
        height: texts.height + 6

        SkinImage {
            y: 3
            width: 22
            height: 22
            name: line.picture
        }

        Column {
            id: texts

            x: 34
            y: 5
            width: parent.width - 34 - (line.copies ? 48 : 0)
            spacing: 5

            AppText {
                objectName: line.objectName + "Text"
                width: parent.width
                text: line.text
                wrapMode: Text.WrapAnywhere
            }

            AppText {
                visible: text !== ""
                width: parent.width
                text: line.detail
                color: Theme.hint
                font.pixelSize: 12
                wrapMode: Text.Wrap
            }
        }

        TextButton {
            visible: line.copies
            anchors.right: parent.right
            anchors.rightMargin: -8
            text: "复制"
            color: Theme.price
            font.pixelSize: 12
            onTapped: line.copied()
        }
    }

    component Fact: Item {
        id: fact

        property string label
        property string value
        property string copies

        width: parent.width
        height: 20

        AppText {
            text: fact.label + ":"
            color: Theme.hint
            font.pixelSize: 12
        }

        AppText {
            id: number

            x: 68
            text: fact.value
            color: Theme.textSoft
            font.pixelSize: 12
        }

        AppText {
            visible: fact.copies !== ""
            anchors.left: number.right
            text: "｜复制"
            color: Theme.link
            font.pixelSize: 12

            TapArea {
                objectName: fact.objectName + "Copy"
                anchors.margins: -8
                onTapped: page.logic.copy(fact.value, fact.copies)
            }
        }
    }
}
