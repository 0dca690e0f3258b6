// The camera's picture with a window in the middle. Without a camera, a picture from the album.
import QtQuick
import portal

Rectangle {
    id: page

    required property var logic
    readonly property real side: width * 0.646
    readonly property real windowX: (width - side) / 2
    readonly property real windowY: (height - side) / 2

    color: "#000000"

    Loader {
        anchors.fill: parent
        active: page.logic.hasCamera
        source: active ? "ScanCamera.qml" : ""
        onLoaded: {
            item.logic = page.logic;
            page.logic.watch(item.videoSink);
        }
    }

    Repeater {
        model: [[0, 0, page.width, page.windowY], [0, page.windowY + page.side, page.width, page.height - page.windowY - page.side], [0, page.windowY, page.windowX, page.side], [page.windowX + page.side, page.windowY, page.windowX, page.side]]

        Rectangle {
            required property var modelData

            x: modelData[0]
            y: modelData[1]
            width: modelData[2]
            height: modelData[3]
            color: "#E6000000"
        }
    }

    Repeater {
        model: 8 // two lines at each corner

        Rectangle {
            required property int index
            readonly property bool atRight: index & 1
            readonly property bool atBottom: index & 2
            readonly property bool upright: index & 4

            width: upright ? 5 : 30
            height: upright ? 30 : 5
            x: page.windowX + (atRight ? page.side - width : 0)
            y: page.windowY + (atBottom ? page.side - height : 0)
            color: "#FD9029"
        }
    }

    AppText {
        anchors.horizontalCenter: parent.horizontalCenter
        y: page.windowY + page.side + 20
        text: "将二维码放入扫描框内即可自动扫描"
        color: "#FFFFFF"
    }

    GoldButton {
        objectName: "pick"
        visible: !page.logic.hasCamera
        anchors.centerIn: parent
        width: 180
        text: "从相册选择图片"
        onTapped: page.logic.pickPicture()
    }

    TitleBar {
        width: parent.width
        logic: page.logic
        title: "二维码扫一扫"
    }
}
