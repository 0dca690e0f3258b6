// A page of the web inside one of ours. Where the program has no web engine, as in tests, its place stays empty.
import QtQuick
import portal

Item {
    id: pane

    property string url
    property string referer // sent with the first request
    property var follows: link => true // whether a link is followed here
    readonly property Item view: loader.item // null without an engine
    property int patience: 30000 // in which something must come, in milliseconds

    signal started
    signal finished
    signal failed
    signal told(string text) // the page called Value.postMessage(text)

    // False on the first page.
    function goBack() {
        if (!view || !view.canGoBack)
            return false;
        view.goBack();
        return true;
    }

    // On new connections, which only a new session has.
    function beginAnew() {
        patience *= 2; // the server may just be slow
        App.forgetWebPages();
        loader.active = false;
        loader.active = true;
    }

    Loader {
        id: loader

        anchors.fill: parent
        source: App.hasWebEngine ? "WebEnginePane.qml" : ""
        onLoaded: item.pane = pane
    }

    Component.onCompleted: {
        if (!App.hasWebEngine)
            finished();
    }
}
