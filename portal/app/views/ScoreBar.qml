// A score out of five as a gradient bar.
import QtQuick
import portal

Rectangle {
    id: bar

    property real score: 0
    property var colors: Theme.gold

    implicitWidth: 100
    implicitHeight: 6
    color: Theme.scoreBar

    Item {
        objectName: "scored"
        width: Math.max(0, Math.min(5, bar.score)) * bar.width / 5
        height: parent.height
        clip: true

        GradientShape {
            width: bar.width
            height: parent.height
            colors: bar.colors
            direction: "right"
        }
    }
}
