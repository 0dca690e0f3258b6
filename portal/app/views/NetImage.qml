// A network picture: a placeholder while it loads, the error picture when it fails. Pictures are cached, and cut, scaled
// and rounded off the main thread. A gif moves; when it fails the placeholder stays.
import QtQuick
import portal

Item {
    id: view

    property string url
    property string fit: "cover" // fill, cover, contain, width, height; banner: width or height by the picture's shape
    property real radius: 0
    property string placeholder: "ad_picture_placeholder"
    property string error: "ad_picture_error"
    property int tries: 1
    readonly property bool moves: App.isMoving(url)
    readonly property bool loading: moves ? movie.item !== null && movie.item.loading : picture.status !== Image.Ready
    readonly property bool ready: moves ? movie.item !== null && movie.item.ready : !loading

    Image {
        anchors.fill: parent
        visible: !view.ready
        source: visible && view.placeholder !== "transparent" ? App.picture(Skin.url(view.placeholder, "png", Theme.dark), "", "cover", view.radius) : ""
        sourceSize: picture.sourceSize
    }

    Image {
        id: picture

        anchors.fill: parent
        asynchronous: true
        source: !view.moves && view.width > 0 && view.height > 0 ? App.picture(view.url, Skin.url(view.error, "png", Theme.dark), view.fit, view.radius, view.tries) : ""
        sourceSize: Qt.size(Math.ceil(view.width), Math.ceil(view.height))
    }

    Loader {
        id: movie

        anchors.fill: parent
        active: view.moves
        sourceComponent: MoviePicture {
            url: view.url
            fit: view.fit
            radius: view.radius
        }
    }
}
