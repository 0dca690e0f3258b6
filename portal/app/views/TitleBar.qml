// The title bar of every page. It reaches under the status bar; its content sits at the bottom.
import QtQuick
import portal

Rectangle {
    id: bar

    property var logic // of the page that the back button closes
    property string title
    property color titleColor: Theme.title
    property bool showBack: true
    property string backIcon: "back"
    property bool showDivider: false
    property color dividerColor: Theme.divider
    property real actionHeight: 24
    property var colors: [] // two for a background gradient
    property bool ownBack: false // backTapped in place of closing the page
    property alias trailing: right.data
    property alias suffix: after.data

    signal backTapped

    implicitHeight: 91
    color: Theme.titleBar

    Loader {
        anchors.fill: parent
        active: bar.colors.length === 2
        sourceComponent: GradientShape {
            colors: bar.colors
            direction: "corner"
        }
    }

    Item {
        id: strip

        anchors.left: parent.left
        anchors.right: parent.right
        anchors.bottom: parent.bottom
        anchors.leftMargin: 16
        anchors.rightMargin: 16
        anchors.bottomMargin: 10
        height: right.children.length ? bar.actionHeight : title.implicitHeight

        SkinImage {
            visible: bar.showBack
            anchors.verticalCenter: parent.verticalCenter
            x: -4
            width: 28
            height: 28
            name: bar.backIcon
        }

        AppText {
            id: title

            objectName: "title"
            anchors.centerIn: parent
            width: Math.min(implicitWidth, parent.width - 2 * Math.max(40, right.width + 8))
            text: bar.title
            color: bar.titleColor
            font.pixelSize: 18
            elide: Text.ElideRight
        }

        Item {
            id: after

            anchors.left: title.right
            y: 2
        }

        Row {
            id: right

            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            z: 1
        }
    }

    TapArea {
        objectName: "back"
        anchors.fill: undefined
        once: true
        width: Math.min(80, bar.width - 16 - right.width) // not over what stands beside it
        height: 91
        onTapped: {
            if (bar.ownBack)
                bar.backTapped();
            else if (bar.logic)
                bar.logic.close();
        }
    }

    Rectangle {
        visible: bar.showDivider
        anchors.bottom: parent.bottom
        width: parent.width
        height: 1
        color: bar.dividerColor
    }
}
