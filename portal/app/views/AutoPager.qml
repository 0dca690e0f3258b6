// Short messages that roll by on a dark strip.
import QtQuick
import portal

Rectangle {
    property alias entries: ticker.entries

    implicitWidth: 240
    implicitHeight: 24
    radius: 12
    color: "#33000000"

    Ticker {
        id: ticker

        anchors.fill: parent
        anchors.leftMargin: 12
        anchors.rightMargin: 12
        align: Text.AlignHCenter
        color: "#FFFFFF"
        fontSize: 14
        interval: 2000
        duration: 500
    }
}
