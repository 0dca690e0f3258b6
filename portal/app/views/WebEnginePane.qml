import QtQuick
import QtWebEngine
import portal

WebEngineView {
    id: view

    readonly property string mark: "portal-value:" // what the page tells us comes through its console
    property var pane: null

    objectName: "webView"
    url: pane ? App.expectPage(pane.url, pane.referer) : "about:blank"
    settings.playbackRequiresUserGesture: true
    settings.unknownUrlSchemePolicy: WebEngineSettings.AllowAllUnknownUrlSchemes // they are decided below
    Component.onCompleted: userScripts.collection = [
        {
            name: "Value",
            sourceCode: "window.Value = {postMessage: text => console.info('" + mark + "' + text)};",
            injectionPoint: WebEngineScript.DocumentCreation,
            worldId: WebEngineScript.MainWorld
        }
    ]
    onJavaScriptConsoleMessage: (level, message) => {
        if (pane !== null && message.startsWith(mark))
            pane.told(message.substring(mark.length));
    }
    onNavigationRequested: request => {
        if (pane !== null && request.isMainFrame && !pane.follows(request.url.toString()))
            request.reject();
    }
    onLoadingChanged: info => {
        if (pane === null || view.url.toString() === "about:blank")
            return;
        if (info.status === WebEngineView.LoadStartedStatus)
            pane.started();
        else if (info.status === WebEngineView.LoadFailedStatus)
            pane.failed();
        else if (info.status === WebEngineView.LoadSucceededStatus)
            pane.finished();
    }
    onNewWindowRequested: request => {
        if (pane !== null && pane.follows(request.requestedUrl.toString()))
            view.url = request.requestedUrl;
    }
}
