// The progress bar of the start and download screens.
import QtQuick
import portal

Item {
    id: strip

    property real value: 0 // 0 to 1
    property string thumb: ""
    property string background: "loading_progress_bar_bg"

    implicitWidth: 280
    implicitHeight: 10

    SkinImage {
        width: parent.width
        height: 10
        name: strip.background
    }

    Item {
        objectName: "filled"
        y: 1
        width: strip.width * Math.max(0, Math.min(1, strip.value))
        height: 10
        clip: true

        SkinImage {
            width: strip.width
            height: 8
            name: "26"
        }
    }

    SkinImage {
        visible: strip.thumb !== ""
        x: strip.width * strip.value - 9
        width: 18
        height: 10
        name: strip.thumb
    }
}
