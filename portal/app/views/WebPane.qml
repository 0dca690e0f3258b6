// A page of the web inside one of ours. Where the program has no web engine, as in tests, its place stays empty.
import QtQuick
import portal

Item {
    id: pane

    property string url
    readonly property Item view: loader.item // null without an engine

    signal started
    signal finished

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
