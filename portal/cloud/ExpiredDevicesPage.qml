import QtQuick
import portal

PagedPage {
    id: page

    title: "云挂机记录"
    emptyText: "仅显示近30天内到期的云设备记录"
    list.pullDown: false
    list.pullUp: false
    list.view.footer: Item {
        width: page.width
        height: 60

        AppText {
            anchors.centerIn: parent
            visible: page.logic.status === PageLogic.Success
            text: "仅显示近30天购买的设备记录"
            color: Theme.hint
            font.pixelSize: 12
        }
    }

    delegate: Rectangle {
        id: row

        required property int index
        required property var model

        width: ListView.view.width
        height: 74
        color: Theme.card

        SkinImage {
            x: 14
            anchors.verticalCenter: parent.verticalCenter
            width: 44
            height: 44
            name: "play_games/icon_cloud_games_device_history_list"
        }

        Column {
            x: 68
            anchors.verticalCenter: parent.verticalCenter
            width: parent.width - x - 44
            spacing: 6

            AppText {
                width: parent.width
                text: row.model.name
                color: Theme.title
                elide: Text.ElideRight
            }

            AppText {
                width: parent.width
                text: row.model.time
                color: Theme.hint
                font.pixelSize: 11
                fontSizeMode: Text.HorizontalFit // last year's have the year
                minimumPixelSize: 8
            }
        }

        RowTrailingMark {
            anchors.right: parent.right
            anchors.rightMargin: 14
            anchors.verticalCenter: parent.verticalCenter
        }

        TapArea {
            objectName: "expired" + row.index
            onTapped: page.logic.choose(row.index)
        }

        Rectangle {
            anchors.bottom: parent.bottom
            width: parent.width
            height: 1
            color: Theme.divider
        }
    }
}
