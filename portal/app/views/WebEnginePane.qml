import QtQuick
import QtWebEngine
import portal

WebEngineView {
    id: view

    readonly property string mark: "portal-value:" // what the page tells us comes through its console
    property var pane: null
    property bool hasArrived: false

    // The page's own rule comes first, then the app's. Frames within it show what they like of the web.
    function shows(link, isMainFrame) {
        return (!isMainFrame && App.isWebLink(link)) || (pane.follows(link) && App.showsWebLink(link));
    }

    objectName: "webView"
    url: pane ? App.expectPage(pane.url, pane.referer) : "about:blank"
    settings.playbackRequiresUserGesture: true
    settings.showScrollBars: false // a phone has none
    settings.unknownUrlSchemePolicy: WebEngineSettings.AllowAllUnknownUrlSchemes // they are decided below
    Component.onCompleted: {
        App.joinWebSession(view);
        userScripts.collection = [
            {
                name: "Value",
                sourceCode: "window.Value = {postMessage: text => console.info('" + mark + "' + text)};",
                injectionPoint: WebEngineScript.DocumentCreation,
                worldId: WebEngineScript.MainWorld
            }
        ];
    }
    onJavaScriptConsoleMessage: (level, message) => {
        if (pane !== null && message.startsWith(mark))
            pane.told(message.substring(mark.length));
    }
    onNavigationRequested: request => {
        if (pane !== null && !shows(request.url.toString(), request.isMainFrame))
            request.reject();
    }
    onLoadingChanged: info => {
        if (pane === null || view.url.toString() === "about:blank")
            return;
        if (info.status === WebEngineView.LoadStartedStatus) {
            pane.started();
        } else if (info.status === WebEngineView.LoadFailedStatus) {
            patience.stop();
            pane.failed();
        } else if (info.status === WebEngineView.LoadSucceededStatus) {
            patience.stop();
            hasArrived = true;
            pane.finished();
        }
    }
    onLoadProgressChanged: {
        if (!hasArrived)
            patience.restart();
    }
    onNewWindowRequested: request => {
        if (pane !== null && shows(request.requestedUrl.toString(), true))
            view.url = request.requestedUrl;
    }

    // The engine itself would wait for minutes on a connection that died without a word.
    Timer {
        id: patience

        interval: 30000
        onTriggered: view.url = App.expectPage(view.pane.url, view.pane.referer)
    }
}
