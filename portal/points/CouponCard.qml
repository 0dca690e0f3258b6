// A coupon for money in the game. On the page that spends it, it is the chosen one.
import QtQuick
import portal

Item {
    id: card

    required property var model // a CouponRow
    property string name: "coupon"
    property bool chosen: false
    property real inset: chosen ? 0 : 16

    signal tapped

    implicitWidth: parent ? parent.width : 0
    implicitHeight: chosen ? 96 : 106

    PictureBox {
        x: card.inset
        width: parent.width - 2 * card.inset
        height: 96
        name: card.chosen ? "voucher_pack/bg_voucher_pack_game_coupon_item_use" : "voucher_pack/bg_voucher_pack_game_coupon_item"
        opacity: !card.model.faded || card.chosen ? 1 : Theme.dark ? 0.8 : 0.6 // it has to be read still

        AppText {
            width: parent.width * 0.26
            anchors.verticalCenter: parent.verticalCenter
            horizontalAlignment: Text.AlignHCenter
            text: App.styled([["￥"], [card.model.coupon.amount.toString(), "", true]])
            textFormat: Text.StyledText
            color: "#C24A12"
            font.pixelSize: 24
        }

        Column {
            x: parent.width * 0.3
            anchors.verticalCenter: parent.verticalCenter
            width: parent.width * 0.45
            spacing: 4

            Repeater {
                model: [card.model.title, card.model.scope, card.model.begin, card.model.end]

                AppText {
                    required property int index
                    required property string modelData

                    visible: text !== ""
                    width: parent.width
                    text: modelData
                    color: index === 0 ? "#4A2C05" : "#85694A"
                    font.pixelSize: index === 0 ? 14 : 10
                    font.bold: index === 0
                    elide: Text.ElideRight
                }
            }
        }

        GoldButton {
            objectName: card.name
            visible: !card.chosen && card.model.action !== ""
            anchors.right: parent.right
            anchors.rightMargin: 14
            anchors.verticalCenter: parent.verticalCenter
            width: 62
            height: 28
            fontSize: 12
            text: card.model.action
            onTapped: card.tapped()
        }

        Loader {
            anchors.right: parent.right
            anchors.rightMargin: 14
            anchors.verticalCenter: parent.verticalCenter
            active: card.chosen || card.model.stamp !== ""
            sourceComponent: SkinImage {
                width: card.chosen ? 20 : 58
                height: width
                name: card.chosen ? "voucher_pack/icon_voucher_pack_game_coupon_item_select" : card.model.stamp
            }
        }
    }
}
