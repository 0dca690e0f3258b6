// Whom to ask, on a band over the list. A tap copies the name.
import QtQuick
import portal

Rectangle {
    id: band

    property string text

    signal tapped

    implicitWidth: parent ? parent.width : 0
    implicitHeight: label.height + 16
    color: Theme.cardWarm

    AppText {
        id: label

        x: 16
        y: 8
        width: parent.width - 32
        text: App.styled([[band.text], ["kefu_wechat "], ["复制", Theme.price.toString()]])
        textFormat: Text.StyledText
        color: Theme.ticker
        font.pixelSize: 12
        lines: 1.5
        wrapMode: Text.Wrap
    }

    TapArea {
        objectName: "copyService"
        onTapped: band.tapped()
    }
}
