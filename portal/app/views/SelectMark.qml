// A round tick mark, selected or not.
import QtQuick
import portal

Rectangle {
    id: mark

    property bool selected: false

    implicitWidth: 18
    implicitHeight: 18
    radius: width / 2
    color: selected ? Theme.goldBottom : "transparent"
    border.width: selected ? 0 : 1
    border.color: Theme.hint

    SkinImage {
        anchors.centerIn: parent
        visible: mark.selected
        width: parent.width * 0.66
        height: parent.width * 0.48
        name: "tick"
    }
}
