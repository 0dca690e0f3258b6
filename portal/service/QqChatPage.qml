import QtQuick
import portal

Page {
    id: page

    title: cover.opacity < 1 ? "岑霁客服" : "QQ在线咨询跳转中"

    WebPane {
        anchors.fill: parent
        url: page.logic.url
        follows: link => page.logic.follows(link)
        onFinished: cover.opacity = 0
        onFailed: cover.opacity = 0 // the engine says why
    }

    Rectangle {
        id: cover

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

        Spinner {
            anchors.centerIn: parent
            width: 32
            height: 32
        }
    }
}
