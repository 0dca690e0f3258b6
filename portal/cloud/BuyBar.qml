// What the chosen packages cost, and the button to order them. Above it the way to the versions that devices can play.
import QtQuick
import portal

Rectangle {
    id: bar

    required property var logic
    property int count: 0 // 0: not said
    property string button: "立即支付"
    property string hint: "点击查看当前支持云挂机的游戏版本"
    property string icon: "play_games/ic_cloud_device_purchase_game_support"

    signal hintTapped

    implicitHeight: 112
    color: Theme.card

    Rectangle {
        width: parent.width
        height: 1
        color: Theme.divider
    }

    Item {
        width: parent.width
        height: 40

        SkinImage {
            x: 16
            anchors.verticalCenter: parent.verticalCenter
            width: 16
            height: 16
            name: bar.icon
        }

        AppText {
            x: 38
            anchors.verticalCenter: parent.verticalCenter
            text: bar.hint
            color: Theme.link
            font.pixelSize: 12
        }

        SkinImage {
            anchors.right: parent.right
            anchors.rightMargin: 16
            anchors.verticalCenter: parent.verticalCenter
            width: 14
            height: 14
            name: "play_games/ic_cloud_device_purchase_game_support_arrow"
        }

        TapArea {
            objectName: "hint"
            onTapped: bar.hintTapped()
        }
    }

    AppText {
        id: caption

        x: 16
        y: 58
        textFormat: Text.StyledText
        text: (bar.count > 0 ? "共" + bar.count + "台，" : "") + "合计："
    }

    AppText {
        objectName: "total"
        anchors.left: caption.right
        anchors.leftMargin: 6
        anchors.right: buy.left
        anchors.rightMargin: 12
        y: buy.y
        height: buy.height
        horizontalAlignment: Text.AlignRight
        verticalAlignment: Text.AlignVCenter
        text: "￥" + bar.logic.total
        color: "#FF5C00"
        font.pixelSize: 24
        fontSizeMode: Text.HorizontalFit
    }

    GoldButton {
        id: buy

        objectName: "buy"
        anchors.right: parent.right
        anchors.rightMargin: 16
        y: 44
        width: 124
        text: bar.button
        onTapped: bar.logic.buy()
    }
}
