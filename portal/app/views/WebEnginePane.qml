import QtQuick
import QtWebEngine

WebEngineView {
    id: view

    property var pane: null

    url: pane ? pane.url : "about:blank"
    settings.playbackRequiresUserGesture: true
    onLoadingChanged: info => {
        if (pane === null || view.url.toString() === "about:blank")
            return;
        if (info.status === WebEngineView.LoadStartedStatus)
            pane.started();
        else
            pane.finished();
    }
    onNewWindowRequested: request => Qt.openUrlExternally(request.requestedUrl)
}
