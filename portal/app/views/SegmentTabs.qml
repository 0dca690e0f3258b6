import QtQuick
import portal

Row {
    id: tabs

    property var labels: []
    property int selected: 0

    signal chosen(int index)

    height: 34
    spacing: 2

    Repeater {
        model: tabs.labels

        PictureBox {
            required property int index
            required property string modelData
            readonly property bool on: index === tabs.selected

            width: 94
            height: 32
            name: on ? "12" : "11"

            AppText {
                anchors.centerIn: parent
                width: Math.min(implicitWidth, parent.width - 8)
                elide: Text.ElideRight
                text: parent.parent.modelData
                color: parent.parent.on ? Theme.segmentOn : Theme.segmentOff
            }

            TapArea {
                objectName: parent.parent.modelData
                onTapped: tabs.chosen(parent.parent.index)
            }
        }
    }
}
