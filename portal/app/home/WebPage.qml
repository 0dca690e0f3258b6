// A page of the web that has its own look; only the way back is ours.
import QtQuick
import portal

Page {
    id: page

    WebPane {
        id: web

        anchors.fill: parent
        url: page.logic.url
        onFinished: page.loading = false
    }

    loading: true
}
