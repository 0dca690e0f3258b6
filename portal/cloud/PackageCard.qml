// A package to choose. Its colours follow the games that it plays; a renewal is orange.
import QtQuick
import portal

Item {
    id: card

    required property var modelData // a CloudPackage
    property bool selected: false
    property bool renews: false
    property bool current: false  // the one that the device has now, which can't be chosen
    property bool upgrades: false // what counts is the difference to pay
    readonly property int type: modelData.gameType || 0
    readonly property string accent: renews ? "#FCA000" : ["#B27B40", "#FD517D", "#6758F1"][type] || "#FD517D"
    readonly property bool lit: selected || current
    readonly property string second: upgrades && !current ? "需补差¥" + money(modelData.diffPrice) + "元" : modelData.priorityDisplay === 1 ? "折合￥" + money(modelData.pricePerDay) + "/天" : modelData.priorityDisplay === 2 ? "￥" + money(modelData.underlinedPrice) : ""
    readonly property string badge: upgrades ? modelData.typeName : modelData.customTag || ""

    signal tapped

    function money(value) {
        return (value || 0).toFixed(2);
    }

    width: 112
    height: 132

    Rectangle {
        y: 12
        width: parent.width
        height: parent.height - 12
        radius: 8
        color: Theme.card
        border.width: card.lit ? 2 : 1
        border.color: card.lit ? card.accent : Theme.divider

        Rectangle {
            anchors.fill: parent
            radius: 8
            color: card.accent
            opacity: card.lit ? 0.12 : 0
        }

        Column {
            anchors.centerIn: parent
            width: parent.width - 12
            spacing: 6

            Line {
                text: card.modelData.packageName || ""
                font.bold: card.lit
                wrapMode: Text.Wrap
                maximumLineCount: card.upgrades ? 2 : 1
            }

            Line {
                textFormat: Text.StyledText
                text: "￥<b>" + card.money(card.modelData.price) + "</b>"
                font.pixelSize: 18
            }

            Line {
                text: card.second
                color: card.lit ? card.accent : "#979797"
                font.pixelSize: 11
                font.strikeout: card.modelData.priorityDisplay === 2 && !(card.upgrades && !card.current)
            }
        }

        SkinImage {
            anchors.right: parent.right
            anchors.bottom: parent.bottom
            visible: card.selected && !card.current
            width: 22
            height: 22
            name: "play_games/" + (card.renews ? "ic_renew_package_selected" : "ic_purchase_package_support_" + (["all", "rj", "jvq"][card.type] || "rj") + "_selected")
        }
    }

    GradientShape {
        visible: card.badge !== ""
        width: Math.min(label.implicitWidth + 14, parent.width - 8)
        height: 20
        radius: 6
        direction: "right"
        colors: card.renews ? ["#FF5C00"] : !card.upgrades ? ["#FEFDA1", "#FFDA00"] : [["#87643E", "#D1985B"], ["#FD517D", "#FEB25B"], ["#6758F1", "#82D6FB"]][card.type] || ["#FD517D", "#FEB25B"]

        AppText {
            id: label

            anchors.centerIn: parent
            width: parent.width - 10
            horizontalAlignment: Text.AlignHCenter
            text: card.badge
            color: card.renews || card.upgrades ? "#FFFFFF" : "#3A1809"
            font.pixelSize: 11
            elide: Text.ElideRight
        }
    }

    TapArea {
        enabled: !card.current
        onTapped: card.tapped()
    }

    component Line: AppText {
        width: parent.width
        horizontalAlignment: Text.AlignHCenter
        color: card.lit ? card.accent : Theme.text
        elide: Text.ElideRight
    }
}
