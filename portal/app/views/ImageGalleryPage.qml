// Pictures over the whole screen: swipe between them, pinch or double tap to zoom.
import QtQuick
import portal

Rectangle {
    id: page

    required property var logic

    color: "#0D0D0D"

    ListView {
        id: view

        objectName: "pictures"
        anchors.fill: parent
        anchors.topMargin: 91
        orientation: ListView.Horizontal
        snapMode: ListView.SnapOneItem
        highlightRangeMode: ListView.StrictlyEnforceRange
        highlightMoveDuration: 0
        boundsBehavior: Flickable.StopAtBounds
        model: page.logic.urls
        currentIndex: page.logic.initialIndex
        interactive: !currentItem || currentItem.zoom <= 1

        delegate: Item {
            id: frame

            required property string modelData
            readonly property real zoom: picture.scale
            readonly property real spareX: (picture.scale - 1) * width / 2 // how far it moves until its edge shows
            readonly property real spareY: (picture.scale - 1) * height / 2

            width: view.width
            height: view.height
            clip: true

            PinchHandler {
                target: picture
                minimumRotation: 0
                maximumRotation: 0
                minimumScale: 1
                maximumScale: 4
                onActiveChanged: {
                    if (active)
                        return;
                    picture.x = Math.max(-frame.spareX, Math.min(frame.spareX, picture.x));
                    picture.y = Math.max(-frame.spareY, Math.min(frame.spareY, picture.y));
                }
            }

            DragHandler {
                target: picture
                enabled: picture.scale > 1
                xAxis.minimum: -frame.spareX
                xAxis.maximum: frame.spareX
                yAxis.minimum: -frame.spareY
                yAxis.maximum: frame.spareY
            }

            TapHandler {
                onDoubleTapped: picture.scale > 1 ? picture.rest() : picture.scale = 2
            }

            NetImage {
                id: picture

                objectName: "picture"

                function rest() {
                    scale = 1;
                    x = 0;
                    y = 0;
                }

                width: frame.width
                height: frame.height
                url: frame.modelData
                fit: "contain"
                placeholder: "transparent"
                tries: 3
            }

            Spinner {
                anchors.centerIn: parent
                visible: picture.loading
                width: 30
                height: 30
            }
        }
    }

    AppText {
        objectName: "counter"
        anchors.horizontalCenter: parent.horizontalCenter
        y: 55
        text: (view.currentIndex + 1) + "/" + view.count
        color: "#FFFFFF"
        font.pixelSize: 18
    }

    IconButton {
        x: 16
        y: 55
        width: 24
        height: 24
        name: "atomic/close_gallery"
        onTapped: page.logic.close()
    }

    Rectangle {
        y: 90
        width: parent.width
        height: 1
        color: "#2C2C2C"
    }
}
