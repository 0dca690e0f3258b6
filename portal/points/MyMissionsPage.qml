import QtQuick
import portal

Page {
    id: page

    title: "我的任务"
    trailing: TextButton {
        objectName: "coupons"
        text: "充值券"
        onTapped: page.logic.open("/mission_game_coupon_screen")
    }

    TextTabs {
        id: tabs

        view: lists
        labels: ["已参与", "已完成", "已过期"]
    }

    TabPages {
        id: lists

        anchors.fill: parent
        anchors.topMargin: tabs.height
        pages: page.logic.lists
        Component.onCompleted: positionViewAtIndex(currentIndex = page.logic.first, ListView.Beginning)

        delegate: ListBody {
            id: list

            required property int index
            required property var modelData

            width: lists.width
            height: lists.height
            logic: modelData
            emptyText: "暂无任务"
            header: Item {
                width: 1
                height: 12
            }

            delegate: Item {
                id: row

                required property int index
                required property var model
                readonly property bool rewarded: model.action === "领取奖励"

                width: list.width
                height: 138

                Rectangle {
                    x: 16
                    width: parent.width - 32
                    height: 126
                    radius: 8
                    color: Theme.card

                    TapArea {
                        objectName: "myMission" + row.index
                        onTapped: list.modelData.show(row.index)
                    }

                    AppText {
                        x: 12
                        y: 12
                        width: parent.width - 24
                        text: row.model.task.groupName
                        color: Theme.title
                        font.pixelSize: 15
                        font.weight: Font.DemiBold
                        elide: Text.ElideRight
                    }

                    Rectangle {
                        x: 12
                        y: 42
                        width: parent.width - 24
                        height: 0.5
                        color: Theme.divider
                    }

                    Column {
                        x: 12
                        y: 52
                        width: parent.width - 120
                        spacing: 6

                        AppText {
                            width: parent.width
                            text: row.model.task.serverName
                            font.pixelSize: 13
                            elide: Text.ElideRight
                        }

                        AppText {
                            width: parent.width
                            text: "奖励：" + row.model.task.rewardDetail
                            color: Theme.price
                            font.pixelSize: 12
                            elide: Text.ElideRight
                        }

                        AppText {
                            width: parent.width + 40
                            text: row.model.time
                            color: Theme.hint
                            font.pixelSize: 10
                        }
                    }

                    GoldButton {
                        objectName: "actMission" + row.index
                        visible: row.model.action !== ""
                        anchors.right: parent.right
                        anchors.rightMargin: 12
                        y: 60
                        width: 80
                        height: 30
                        fontSize: 13
                        weight: Font.Normal
                        colors: row.rewarded ? ["#FDA13C", "#F4702A"] : Theme.gold
                        textColor: row.rewarded ? "#FFFFFF" : Theme.goldText
                        text: row.model.action
                        onTapped: list.modelData.act(row.index)
                    }

                    Loader {
                        anchors.right: parent.right
                        anchors.rightMargin: 14
                        y: 48
                        active: row.model.stamp !== ""
                        sourceComponent: SkinImage {
                            width: 62
                            height: 62
                            name: row.model.stamp
                        }
                    }
                }
            }
        }
    }
}
