// A document of the web over the dark background, under a cover until it is there.
import QtQuick
import portal

Page {
    id: page

    title: logic.title

    WebPane {
        id: web

        anchors.fill: parent
        anchors.bottomMargin: 72
        url: page.logic.url
        onFinished: cover.opacity = 0
        onFailed: cover.opacity = 0 // the engine says why
    }

    Rectangle {
        id: cover

        anchors.fill: web
        visible: opacity > 0
        color: Theme.page

        Behavior on opacity {
            NumberAnimation {
                duration: 800
                easing.type: Easing.Bezier
                easing.bezierCurve: [0.4, 0, 0.2, 1, 1, 1]
            }
        }

        Spinner {
            anchors.centerIn: parent
            width: 32
            height: 32
        }
    }

    GoldButton {
        objectName: "close"
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 14
        x: 20
        width: parent.width - 40
        text: "关闭"
        onTapped: page.logic.close()
    }
}
