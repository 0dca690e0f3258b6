// The servers, then one tab for each edition of the game. Gifts and new servers show on a tab's corner.
import QtQuick
import portal

Item {
    id: bar

    property var editions: []
    property int current: 0

    signal chosen(int index)

    height: 47
    onCurrentChanged: {
        if (current > 0)
            tabs.positionViewAtIndex(current - 1, ListView.Contain);
    }

    component Tab: Item {
        id: tab

        property string title
        property string badge: ""
        property bool on: false

        signal tapped

        width: name.implicitWidth + (badge === "" ? 28 : 52)
        height: 47

        AppText {
            id: name

            x: 14
            anchors.verticalCenter: parent.verticalCenter
            text: tab.title
            color: tab.on ? Theme.title : Theme.textSoft
            font.pixelSize: tab.on ? 17 : 15
            font.bold: tab.on
        }

        Rectangle {
            visible: tab.on
            x: name.x + (name.width - width) / 2
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 5
            width: 24
            height: 3
            radius: 1.5
            color: Theme.goldBottom
        }

        Rectangle {
            visible: tab.badge !== ""
            x: name.x + name.width + 3
            y: 8
            width: 28
            height: 14
            radius: 4
            color: tab.badge === "礼包" ? "#E5452F" : "#F08A24"

            AppText {
                anchors.centerIn: parent
                text: tab.badge
                color: "#FFFFFF"
                font.pixelSize: 10
            }
        }

        TapArea {
            objectName: "edition:" + tab.title
            onTapped: tab.tapped()
        }
    }

    Tab {
        id: servers

        title: "区服"
        on: bar.current === 0
        onTapped: bar.chosen(0)
    }

    Rectangle {
        visible: bar.editions.length > 0
        anchors.left: servers.right
        y: 14
        width: 1
        height: parent.height - 28
        color: Theme.border
    }

    ListView {
        id: tabs

        anchors.left: servers.right
        anchors.leftMargin: 1
        anchors.right: parent.right
        height: parent.height
        orientation: ListView.Horizontal
        boundsBehavior: Flickable.StopAtBounds
        clip: true
        model: bar.editions

        delegate: Tab {
            required property int index
            required property var modelData

            title: modelData.title
            badge: modelData.badge
            on: bar.current === index + 1
            onTapped: bar.chosen(index + 1)
        }
    }

    Rectangle {
        anchors.bottom: parent.bottom
        width: parent.width
        height: 1
        color: Theme.divider
    }
}
