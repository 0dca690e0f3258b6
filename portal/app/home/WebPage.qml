// A page of the web without a frame of ours. Back goes back there first.
import QtQuick
import portal

Rectangle {
    id: page

    required property var logic

    color: Theme.page

    Connections {
        function onBackWanted() {
            if (!web.goBack())
                page.logic.close();
        }

        target: page.logic
    }

    WebPane {
        id: web

        anchors.fill: parent
        anchors.topMargin: page.logic.safeTop ? 28 : 0
        url: page.logic.url
        referer: page.logic.referer
        follows: link => page.logic.follows(link)
        onFinished: cover.loading = false
        onFailed: cover.loading = false
    }

    LoadingOverlay {
        id: cover

        blocking: false
    }
}
