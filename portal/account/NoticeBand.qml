import QtQuick
import portal

Rectangle {
    property alias text: notice.text

    implicitWidth: parent ? parent.width : 0
    implicitHeight: notice.height + 20
    color: Theme.cardWarm

    AppText {
        id: notice

        x: 16
        y: 10
        width: parent.width - 32
        color: Theme.ticker
        font.pixelSize: 13
        lines: 1.5
        wrapMode: Text.Wrap
    }
}
