import QtQuick
import portal

Page {
    id: page

    title: "卡券包"

    TextTabs {
        id: tabs

        view: lists
        labels: ["充值券", "红包", "兑换券"]
        counts: page.logic.counts
    }

    TextButton {
        id: past

        objectName: "past"
        anchors.right: parent.right
        anchors.rightMargin: 8
        y: tabs.height
        text: ["历史充值券", "历史红包", "历史兑换券"][lists.currentIndex] || ""
        color: Theme.hint
        font.pixelSize: 12
        onTapped: page.logic.openHistory(lists.currentIndex)
    }

    TabPages {
        id: lists

        anchors.fill: parent
        anchors.topMargin: tabs.height + past.height
        pages: page.logic.lists

        delegate: ListBody {
            id: list

            required property int index
            required property var modelData
            readonly property int expiring: page.logic.expiring[index]

            width: lists.width
            height: lists.height
            logic: modelData
            emptyText: ["暂无充值券", "暂无红包", "暂无兑换券"][index]
            action: ["去任务大厅", "去每日抽奖", "去积分商城"][index]
            onTapped: modelData.findSome()
            header: expiring > 0 && view.count > 0 ? soon : null
            delegate: index === 0 ? coupon : record

            Component {
                id: soon

                Item {
                    width: list.width
                    height: 46

                    Rectangle {
                        x: 16
                        width: parent.width - 32
                        height: 36
                        radius: 8
                        color: Theme.cardWarm

                        SkinImage {
                            x: 10
                            anchors.verticalCenter: parent.verticalCenter
                            width: 16
                            height: 16
                            name: "voucher_pack/icon_voucher_pack_head_view"
                        }

                        AppText {
                            objectName: "expiring"
                            x: 32
                            anchors.verticalCenter: parent.verticalCenter
                            text: "您有" + list.expiring + "张卡券即将过期，请尽快使用"
                            color: Theme.price
                            font.pixelSize: 12
                        }
                    }
                }
            }

            Component {
                id: coupon

                CouponCard {
                    required property int index

                    name: "use" + index
                    onTapped: list.modelData.use(index)
                }
            }

            Component {
                id: record

                RecordCard {
                    required property int index

                    row: index
                    logic: list.modelData
                }
            }
        }
    }
}
