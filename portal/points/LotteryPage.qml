import QtQuick
import portal

Rectangle {
    id: page

    required property var logic

    color: Theme.page

    WebPane {
        anchors.fill: parent
        follows: link => page.logic.follows(link)
        onStarted: cover.loading = true
        onFinished: {
            cover.loading = false;
            curtain.opacity = 0;
        }
        onFailed: page.logic.fail()
        onTold: text => page.logic.hear(text)
        Component.onCompleted: url = page.logic.address(page.Window.height)
    }

    Rectangle {
        id: curtain

        anchors.fill: parent
        visible: opacity > 0
        color: Theme.page

        Behavior on opacity {
            NumberAnimation {
                duration: 800
                easing.type: Easing.Bezier
                easing.bezierCurve: [0.4, 0, 0.2, 1, 1, 1]
            }
        }
    }

    LoadingOverlay {
        id: cover
    }
}
