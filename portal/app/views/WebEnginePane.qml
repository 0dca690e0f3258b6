import QtQuick
import QtWebEngine
import portal

WebEngineView {
    id: view

    readonly property string mark: "portal-value:" // what the page tells us comes through its console
    property var pane: null
    property bool hasBegun: false // something of the page shows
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
        const onlyAsked = 10; // percent
        if (view.loadProgress > onlyAsked && view.url.toString() !== "about:blank")
            hasBegun = true;
        if (!hasArrived)
            patience.restart();
    }
    onNewWindowRequested: request => {
        if (pane !== null && shows(request.requestedUrl.toString(), true))
            view.url = request.requestedUrl;
    }

    // The engine would wait for minutes on a connection that died without a word, or for a part that never comes. A page
    // that shows stays as it is: its user may be typing or paying.
    Timer {
        id: patience

        interval: view.pane ? view.pane.patience : 0
        onTriggered: {
            if (view.hasBegun)
                view.pane.finished();
            else
                view.pane.beginAnew();
        }
    }
}
