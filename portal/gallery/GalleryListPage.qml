import QtQuick
import portal

PagedPage {
    title: "全部服务器"
    spacing: 8
    list.classicHeader: !logic.hall
    list.classicFooter: !logic.hall
    endText: logic.hall ? "没有更多啦~" : "已显示全部"
    header: Item {
        height: 8
    }

    delegate: Rectangle {
        id: card

        required property var model

        x: 12
        width: ListView.view.width - 24
        height: 84
        radius: 10
        color: Theme.card

        NetImage {
            id: picture

            x: 10
            y: 10
            width: 64
            height: 64
            radius: 12
            url: card.model.picture
        }

        AppText {
            x: 86
            y: 18
            width: parent.width - x - 90
            text: card.model.title
            color: Theme.title
            font.pixelSize: 16
            elide: Text.ElideRight
        }

        AppText {
            x: 86
            y: 46
            text: card.model.detail
            color: Theme.hint
            font.pixelSize: 12
        }

        GoldButton {
            anchors.right: parent.right
            anchors.rightMargin: 12
            anchors.verticalCenter: parent.verticalCenter
            width: 64
            height: 30
            fontSize: 13
            objectName: "enter"
            text: "进入"
            onTapped: card.ListView.view.parent.logic.enter(card.model.title)
        }
    }
}
