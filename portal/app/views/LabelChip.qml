import QtQuick
import portal

Rectangle {
    id: chip

    property alias text: label.text
    property alias textColor: label.color
    property alias fontSize: label.font.pixelSize
    property real inset: 12

    implicitWidth: label.implicitWidth + 2 * inset
    implicitHeight: 29
    radius: 20
    color: Theme.chip
    border.width: 0.5
    border.color: "transparent"

    AppText {
        id: label

        anchors.centerIn: parent
        width: Math.min(implicitWidth, parent.width - 2 * chip.inset)
        elide: Text.ElideRight
    }
}
