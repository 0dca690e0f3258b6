// One server with its start button, or a line of text between them.
import QtQuick
import portal

Item {
    id: item

    required property var logic
    required property int index
    required property string name
    required property string time
    required property bool isServer
    required property bool featured
    required property bool hasCloud
    readonly property bool chosen: index === logic.server
    readonly property real textWidth: width - (isServer ? 92 : 24) - (hasCloud ? 20 : 0)
    readonly property bool rolls: chosen && label.implicitWidth > textWidth

    height: isServer ? 62 : 34

    Rectangle {
        anchors.fill: parent
        anchors.leftMargin: 6
        anchors.rightMargin: 6
        anchors.topMargin: 3
        anchors.bottomMargin: 3
        radius: 8
        color: item.chosen ? Theme.cardWarm : "transparent"
        border.width: item.featured ? 1 : 0
        border.color: Theme.goldBottom
    }

    TapArea {
        objectName: "server" + item.index
        onTapped: item.logic.chooseServer(item.index)
        onPressAndHold: mouse => {
            if (!item.isServer)
                item.logic.offerCopy(item.index, mapToItem(null, mouse.x, -44));
        }
    }

    Loader {
        x: 12
        anchors.verticalCenter: label.verticalCenter
        active: item.hasCloud
        sourceComponent: SkinImage {
            width: 16
            height: 16
            name: "ic_agentInfo_cloud_support"
        }
    }

    Loader {
        x: label.x
        anchors.verticalCenter: label.verticalCenter
        width: item.textWidth
        active: item.rolls
        sourceComponent: Marquee {
            text: item.name
            color: Theme.title
            font.pixelSize: item.isServer ? 15 : 12
            pace: width
            duration: item.isServer ? 10000 : 15000
        }
    }

    AppText {
        id: label

        x: item.hasCloud ? 32 : 12
        y: (item.height - height - (timeLine.visible ? 17 : 0)) / 2
        width: item.textWidth
        visible: !item.rolls
        text: item.name
        color: item.isServer ? Theme.title : Theme.hint
        font.pixelSize: item.isServer ? 15 : 12
        lines: 1.2
        wrapMode: Text.WrapAnywhere
        maximumLineCount: 2
        elide: Text.ElideRight
    }

    AppText {
        id: timeLine

        x: 12
        anchors.top: label.bottom
        anchors.topMargin: 3
        width: item.width - 92
        visible: item.isServer && item.time !== ""
        text: item.time
        color: Theme.hint
        font.pixelSize: 12
        lines: 1.2
        elide: Text.ElideRight
    }

    GoldButton {
        objectName: "start" + item.index
        visible: item.isServer
        anchors.right: parent.right
        anchors.rightMargin: 14
        anchors.verticalCenter: parent.verticalCenter
        width: 56
        height: 28
        fontSize: 13
        text: "开始"
        colors: item.featured ? ["#FF9A4D", "#F2642C"] : Theme.gold
        textColor: item.featured ? "#FFFFFF" : Theme.goldText
        onTapped: item.logic.start(item.index)
    }
}
