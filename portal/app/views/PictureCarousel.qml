// The pictures of the game loading page, each for three seconds. They come from the local picture cache.
import QtQuick
import portal

Pager {
    id: carousel

    swipes: false

    delegate: NetImage {
        required property string modelData

        width: carousel.width
        height: carousel.height
        fit: "fill"
        url: modelData.startsWith("assets/") ? Skin.url(modelData, "png", Theme.dark) : modelData
    }

    Spinner {
        anchors.centerIn: parent
        visible: carousel.count === 0
    }
}
