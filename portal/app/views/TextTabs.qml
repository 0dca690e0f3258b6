// Names beside each other, the chosen one gold and underlined. `view` is the TabPages below.
import QtQuick
import portal

Item {
    id: tabs

    required property var view
    property var labels: []
    property var counts: [] // small numbers beside them; 0 for none

    implicitWidth: parent ? parent.width : 0
    implicitHeight: 42

    Row {
        anchors.fill: parent

        Repeater {
            model: tabs.labels

            Item {
                id: tab

                required property int index
                required property string modelData
                readonly property bool chosen: index === tabs.view.currentIndex
                readonly property int count: tabs.counts[index] || 0

                width: tabs.width / tabs.labels.length
                height: tabs.height

                AppText {
                    id: name

                    anchors.centerIn: parent
                    text: tab.modelData
                    color: tab.chosen ? Theme.link : Theme.textSoft
                    font.pixelSize: 15
                    font.bold: tab.chosen
                }

                AppText {
                    objectName: "tabCount" + tab.index
                    visible: tab.count > 0
                    anchors.left: name.right
                    anchors.leftMargin: 3
                    anchors.bottom: name.verticalCenter
                    text: tab.count
                    color: name.color
                    font.pixelSize: 11
                }

                Rectangle {
                    visible: tab.chosen
                    anchors.horizontalCenter: parent.horizontalCenter
                    anchors.bottom: parent.bottom
                    width: 26
                    height: 3
                    radius: 1.5
                    color: "#FCA000"
                }

                TapArea {
                    objectName: "tab" + tab.index
                    onTapped: tabs.view.show(tab.index)
                }
            }
        }
    }

    Rectangle {
        anchors.bottom: parent.bottom
        width: parent.width
        height: 0.5
        color: Theme.divider
    }
}
