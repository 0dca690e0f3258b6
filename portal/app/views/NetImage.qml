// A network picture: a placeholder while it loads, the error picture when it fails. Pictures are cached, and cut, scaled
// and rounded off the main thread.
import QtQuick
import portal

Item {
    id: view

    property string url
    property string fit: "cover" // fill, cover, contain, width, height; banner: width or height by the picture's shape
    property real radius: 0
    property string placeholder: "ad_picture_placeholder"
    property string error: "ad_picture_error"
    readonly property bool loading: picture.status !== Image.Ready

    Image {
        anchors.fill: parent
        visible: view.loading
        source: visible && view.placeholder !== "transparent" ? App.picture(Skin.url(view.placeholder, "png", Theme.dark), "", "cover", view.radius) : ""
        sourceSize: picture.sourceSize
    }

    Image {
        id: picture

        anchors.fill: parent
        asynchronous: true
        source: view.width > 0 && view.height > 0 ? App.picture(view.url, Skin.url(view.error, "png", Theme.dark), view.fit, view.radius) : ""
        sourceSize: Qt.size(Math.ceil(view.width), Math.ceil(view.height))
    }
}
