import QtQuick
import portal

Page {
    id: page

    title: "积分明细"

    Row {
        id: head

        anchors.horizontalCenter: parent.horizontalCenter
        height: 75
        spacing: 4

        SkinImage {
            anchors.verticalCenter: parent.verticalCenter
            width: 32
            height: 32
            name: "bonus_points/icon_integral_detail_top"
        }

        AppText {
            objectName: "balance"
            anchors.verticalCenter: parent.verticalCenter
            text: page.logic.balance.text
            color: Theme.link
            font.pixelSize: 44
            font.bold: true
        }
    }

    TextTabs {
        id: tabs

        y: head.height
        view: lists
        labels: ["收入", "支出"]
    }

    TabPages {
        id: lists

        anchors.fill: parent
        anchors.topMargin: tabs.y + tabs.height
        pages: page.logic.lists

        delegate: ListBody {
            id: list

            required property var modelData

            width: lists.width
            height: lists.height
            logic: modelData
            endText: "仅显示近3个月积分明细"

            delegate: Item {
                id: row

                required property var model

                width: list.width
                height: 66

                AppText {
                    x: 16
                    y: 14
                    width: parent.width - 130
                    text: row.model.remark
                    elide: Text.ElideRight
                }

                AppText {
                    anchors.right: parent.right
                    anchors.rightMargin: 16
                    y: 14
                    text: list.modelData.sign + row.model.score
                    color: list.modelData.sign === "+" ? Theme.link : Theme.text
                }

                AppText {
                    x: 16
                    y: 38
                    text: row.model.createTime
                    color: Theme.hint
                    font.pixelSize: 11
                }

                Rectangle {
                    x: 16
                    anchors.bottom: parent.bottom
                    width: parent.width - 32
                    height: 1
                    color: Theme.divider
                }
            }
        }
    }
}
