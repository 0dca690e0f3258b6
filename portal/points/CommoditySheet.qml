import QtQuick
import portal

Sheet {
    id: sheet

    readonly property var names: ["有效期：", "库存：", "兑换次数："]

    implicitHeight: 430
    drags: true

    NetImage {
        id: picture

        width: 90
        height: 90
        radius: 8
        placeholder: "bonus_points/ad_picture_placeholder_light"
        error: "bonus_points/ad_picture_placeholder_light"
        url: sheet.logic.commodity.commodityImage

        TapArea {
            objectName: "preview"
            onTapped: sheet.logic.preview()
        }
    }

    Column {
        x: 100
        width: parent.width - 100
        spacing: 8

        AppText {
            width: parent.width
            text: sheet.logic.commodity.commodityName
            color: Theme.title
            font.pixelSize: 16
            font.weight: Font.DemiBold
            wrapMode: Text.Wrap
            maximumLineCount: 2
            elide: Text.ElideRight
        }

        AppText {
            text: "需要消耗" + sheet.logic.price + "积分"
            color: Theme.price
        }

        Rectangle {
            objectName: "tooDear"
            visible: sheet.logic.tooDear
            width: 112
            height: 22
            radius: 11
            color: Theme.sunken

            SkinImage {
                x: 8
                anchors.verticalCenter: parent.verticalCenter
                width: 12
                height: 12
                name: "bonus_points/nomore_integral_icon"
            }

            AppText {
                x: 24
                anchors.verticalCenter: parent.verticalCenter
                text: "您的积分不足"
                color: Theme.dark ? "#7AB8F5" : "#2A74D8"
                font.pixelSize: 12
            }
        }
    }

    Column {
        y: 114
        width: parent.width
        spacing: 10

        AppText {
            text: "商品说明"
            color: Theme.title
            font.weight: Font.DemiBold
        }

        Repeater {
            model: sheet.logic.terms

            AppText {
                required property int index
                required property string modelData

                visible: modelData !== ""
                text: App.styled([[sheet.names[index], Theme.hint.toString()], [modelData]])
                textFormat: Text.StyledText
                font.pixelSize: 13
            }
        }

        AppText {
            topPadding: 12
            text: "※权益兑换后不可退换"
            color: Theme.hint
            font.pixelSize: 12
        }
    }

    Row {
        parent: sheet
        x: 16
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 16
        spacing: 16

        GoldButton {
            objectName: "later"
            width: (sheet.width - 48) / 2
            colors: ["transparent"]
            borderColor: "#FCA000"
            textColor: Theme.link
            fontSize: 14
            text: "我再看看"
            onTapped: sheet.logic.close()
        }

        GoldButton {
            objectName: "exchange"
            width: (sheet.width - 48) / 2
            fontSize: 14
            throttle: 2000
            text: "确认兑换"
            enabled: sheet.logic.exchangeable
            onTapped: sheet.logic.exchange()
        }
    }
}
