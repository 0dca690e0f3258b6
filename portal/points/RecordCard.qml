// An exchange, a prize or a card, with its state and the next step.
import QtQuick
import portal

Item {
    id: card

    required property int row
    required property var model // a RecordRow
    required property var logic // a RecordListLogic
    readonly property bool stamped: model.stamp.indexOf("/") >= 0

    width: ListView.view ? ListView.view.width : 0
    height: 109

    Rectangle {
        x: 16
        width: parent.width - 32
        height: 97
        radius: 12
        color: Theme.card
        opacity: card.model.faded ? 0.55 : 1

        TapArea {
            objectName: "record" + card.row
            onTapped: card.logic.tap(card.row)
        }

        NetImage {
            x: 12
            y: 12
            width: 73
            height: 73
            radius: 6
            placeholder: "bonus_points/ad_picture_placeholder_light"
            error: "bonus_points/ad_picture_placeholder_light"
            url: card.model.record.commodityImage

            TapArea {
                enabled: card.logic.kind < 2 // a card of the voucher pack is tapped as a whole
                onTapped: card.logic.preview(card.row)
            }
        }

        Column {
            x: 94
            anchors.verticalCenter: parent.verticalCenter
            width: parent.width - x - 84
            spacing: 5

            AppText {
                width: parent.width
                text: card.model.record.commodityName
                color: Theme.title
                elide: Text.ElideRight
            }

            AppText {
                objectName: "state" + card.row
                visible: text !== ""
                width: parent.width
                text: card.model.line
                color: card.model.tone === 2 ? (Theme.dark ? "#6DD400" : "#3E8A00") : card.model.tone === 1 ? Theme.price : Theme.hint
                font.pixelSize: 12
                elide: Text.ElideRight
            }

            AppText {
                width: parent.width
                text: card.model.first
                color: Theme.hint
                font.pixelSize: 10
                elide: Text.ElideRight
            }

            AppText {
                visible: text !== ""
                width: parent.width
                text: card.model.second
                color: Theme.hint
                font.pixelSize: 10
                elide: Text.ElideRight
            }
        }

        GoldButton {
            readonly property bool claims: card.model.action === "去领取"

            objectName: "act" + card.row
            visible: card.model.action !== ""
            anchors.right: parent.right
            anchors.rightMargin: 12
            anchors.verticalCenter: parent.verticalCenter
            width: 62
            height: 28
            fontSize: 12.5
            weight: Font.Normal
            colors: claims ? Theme.gold : ["transparent"]
            borderColor: claims ? "transparent" : "#FCA000"
            textColor: claims ? Theme.goldText : Theme.link
            text: card.model.action
            onTapped: card.logic.act(card.row)
        }

        AppText {
            visible: !card.stamped && text !== ""
            anchors.right: parent.right
            anchors.rightMargin: 18
            anchors.verticalCenter: parent.verticalCenter
            text: card.stamped ? "" : card.model.stamp
            color: Theme.hint
            font.pixelSize: 12
        }

        Loader {
            anchors.right: parent.right
            anchors.rightMargin: 10
            anchors.verticalCenter: parent.verticalCenter
            active: card.stamped
            sourceComponent: SkinImage {
                width: 58
                height: 58
                name: card.model.stamp
            }
        }
    }
}
