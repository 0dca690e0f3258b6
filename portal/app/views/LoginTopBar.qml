// The bar of the login pages: an icon on the left, a gold text on the right.
import QtQuick
import portal

Item {
    id: bar

    property string icon: "close"
    property string action

    signal iconTapped
    signal actionTapped

    implicitHeight: 91

    IconButton {
        objectName: "icon"
        x: 16
        y: 55
        width: 24
        height: 24
        name: bar.icon
        onTapped: bar.iconTapped()
    }

    TextButton {
        objectName: "action"
        anchors.right: parent.right
        anchors.rightMargin: 8
        y: 50
        text: bar.action
        color: Theme.loginGold
        onTapped: bar.actionTapped()
    }
}
