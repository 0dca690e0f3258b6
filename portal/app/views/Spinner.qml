import QtQuick

Item {
    id: spinner

    property color color: "#979797"

    implicitWidth: 24
    implicitHeight: 24

    Repeater {
        model: 8

        Rectangle {
            required property int index
            readonly property real size: spinner.width * 0.18

            width: size
            height: size
            radius: size / 2
            color: spinner.color
            opacity: 0.2 + 0.1 * index
            x: spinner.width / 2 - size / 2 + Math.cos(index * Math.PI / 4) * (spinner.width - size) / 2
            y: spinner.height / 2 - size / 2 + Math.sin(index * Math.PI / 4) * (spinner.height - size) / 2
        }
    }

    RotationAnimator on rotation {
        running: spinner.visible
        from: 0
        to: 360
        duration: 900
        loops: Animation.Infinite
    }
}
