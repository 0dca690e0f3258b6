import QtQuick
import portal

Page {
    id: page

    title: "积分商城"

    Item {
        id: head

        width: parent.width
        height: 50

        Rectangle {
            x: 16
            anchors.verticalCenter: parent.verticalCenter
            width: mine.width + 66
            height: 32
            radius: 16
            color: "transparent"
            border.width: 1
            border.color: "#FCA000"

            SkinImage {
                x: 8
                anchors.verticalCenter: parent.verticalCenter
                width: 20
                height: 20
                name: "integral_num_icon"
            }

            AppText {
                id: mine

                objectName: "balance"
                x: 32
                anchors.verticalCenter: parent.verticalCenter
                text: "我的积分：" + page.logic.balance.text
                color: Theme.price
                font.pixelSize: 12
                font.bold: true
            }

            IconButton {
                id: again

                property real turns: 0

                objectName: "refreshBalance"
                anchors.right: parent.right
                anchors.rightMargin: 6
                anchors.verticalCenter: parent.verticalCenter
                width: 20
                height: 20
                name: "refresh_integral_icon"
                rotation: turns
                onTapped: {
                    turns += 360;
                    page.logic.balance.askAgain();
                }

                Behavior on turns {
                    NumberAnimation {
                        duration: 400
                    }
                }
            }
        }

        Row {
            anchors.right: parent.right
            anchors.rightMargin: 8
            anchors.verticalCenter: parent.verticalCenter

            TextButton {
                objectName: "history"
                text: "积分明细"
                font.pixelSize: 12
                onTapped: page.logic.open("/integral_detail_screen")
            }

            AppText {
                anchors.verticalCenter: parent.verticalCenter
                text: "｜"
                color: Theme.hint
                font.pixelSize: 12
            }

            TextButton {
                objectName: "exchanges"
                text: "我的兑换"
                font.pixelSize: 12
                onTapped: page.logic.open("/my_exchange_screen")
            }
        }
    }

    ListView {
        id: types

        y: head.height
        width: parent.width
        height: count > 0 ? 46 : 0
        orientation: ListView.Horizontal
        boundsBehavior: Flickable.StopAtBounds
        leftMargin: 16
        rightMargin: 16
        spacing: 10
        model: page.logic.types
        currentIndex: page.logic.types.findIndex(type => type.commodityType === page.logic.type) // in sight
        highlightMoveDuration: 100

        delegate: LabelChip {
            id: type

            required property int index
            required property var modelData
            readonly property bool chosen: modelData.commodityType === page.logic.type

            objectName: "type" + index
            text: modelData.commodityDes
            fontSize: 12
            textColor: chosen ? Theme.price : Theme.textSoft
            border.width: 1
            border.color: chosen ? Theme.price : "transparent"

            TapArea {
                onTapped: page.logic.selectType(type.modelData.commodityType)
            }
        }
    }

    GridView {
        id: grid

        readonly property real card: (width - 32 - 12) / 2

        anchors.fill: parent
        anchors.topMargin: types.y + types.height
        leftMargin: 16
        clip: true
        cellWidth: card + 12
        cellHeight: card + 98
        model: page.logic.rows
        cacheBuffer: Math.max(0, height)
        boundsBehavior: Flickable.DragOverBounds
        footer: count > 0 ? more : null

        delegate: Item {
            id: cell

            required property int index
            required property var model

            width: grid.cellWidth
            height: grid.cellHeight

            Rectangle {
                width: grid.card
                height: parent.height - 12
                radius: 8
                color: Theme.card

                NetImage {
                    width: parent.width
                    height: width
                    radius: 8
                    fit: "contain"
                    placeholder: "bonus_points/ad_picture_placeholder_light"
                    error: "bonus_points/ad_picture_placeholder_light"
                    url: cell.model.commodityImage
                }

                AppText {
                    x: 10
                    y: grid.card + 6
                    width: parent.width - 20
                    text: cell.model.commodityName
                    font.pixelSize: 13
                    wrapMode: Text.Wrap
                    maximumLineCount: 2
                    elide: Text.ElideRight
                }

                AppText {
                    x: 10
                    y: grid.card + 46
                    text: Math.floor(cell.model.scorePrice) + "积分"
                    color: Theme.price
                    font.pixelSize: 18
                    font.bold: true
                }

                TapArea {
                    objectName: "commodity" + cell.index
                    onTapped: page.logic.choose(cell.index)
                }
            }
        }
    }

    Component {
        id: more

        LoadMore {
            width: grid.width - 32
            logic: page.logic
            endText: "没有更多啦~"
        }
    }

    Refresher {
        anchors.fill: grid
        logic: page.logic
        view: grid
    }

    EmptyView {
        readonly property bool failed: page.logic.status === PageLogic.Error

        anchors.horizontalCenter: parent.horizontalCenter
        y: grid.y + 120
        visible: grid.count === 0 && page.logic.status !== PageLogic.Loading
        text: failed ? "加载失败，请检查网络是否正常~" : "暂无数据"
        action: failed ? "重新加载" : ""
        onTapped: page.logic.refresh()
    }

    Spinner {
        anchors.centerIn: grid
        width: 30
        height: 30
        visible: grid.count === 0 && page.logic.status === PageLogic.Loading
    }
}
