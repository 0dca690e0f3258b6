// A score out of five as a gradient bar.
import QtQuick
import portal

Item {
    id: bar

    property real score: 0
    property var colors: Theme.gold

    implicitWidth: 100
    implicitHeight: 6

    GradientShape {
        anchors.fill: parent
        colors: bar.colors
        direction: "right"
    }

    Rectangle {
        objectName: "cover"
        anchors.right: parent.right
        width: Math.max(0, Math.min(5, 5 - bar.score)) * bar.width / 5
        height: parent.height
        color: Theme.scoreBar
    }
}
