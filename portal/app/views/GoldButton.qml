// The filled button: gold unless told otherwise, grey when disabled. `colors` has one or more, along `direction`. A tap first takes the focus from the text field.
import QtQuick
import portal

Item {
    id: button

    property string text
    property var colors: Theme.gold
    property color textColor: Theme.goldText
    property var disabledColors: [Theme.disabled]
    property color disabledTextColor: Theme.disabledText
    property color borderColor: "transparent"
    property string direction: "down" // of the gradient: down, right, corner
    property real radius: height / 2
    property real fontSize: 16
    property int weight: Font.Bold
    property int throttle: 0

    signal tapped

    implicitWidth: 200
    implicitHeight: 44

    GradientShape {
        anchors.fill: parent
        radius: button.radius
        direction: button.direction
        colors: button.enabled ? button.colors : button.disabledColors
        borderColors: [button.borderColor]
        borderWidth: button.borderColor.a > 0 ? 1 : 0
        opacity: area.pressed ? 0.8 : 1
    }

    AppText {
        anchors.centerIn: parent
        width: Math.min(implicitWidth, parent.width - 16)
        text: button.text
        color: button.enabled ? button.textColor : button.disabledTextColor
        font.pixelSize: button.fontSize
        font.weight: button.weight
        elide: Text.ElideRight
    }

    TapArea {
        id: area

        readonly property real reach: Math.min(0, (button.height - 40) / 2) // low ones are hit, too

        anchors.topMargin: reach
        anchors.bottomMargin: reach
        throttle: button.throttle
        onTapped: {
            App.dropFocus();
            button.tapped();
        }
    }
}
