// An animated picture that plays once in 700 ms and stays on its last frame.
import QtQuick
import portal

AnimatedImage {
    id: picture

    property string name
    property string format: "gif"

    signal completed

    source: Skin.url(name, format, Theme.dark)
    playing: false

    NumberAnimation on currentFrame {
        running: picture.status === AnimatedImage.Ready
        from: 0
        to: Math.max(0, picture.frameCount - 1)
        duration: 700
        onFinished: picture.completed()
    }
}
