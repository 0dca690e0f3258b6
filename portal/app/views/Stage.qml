// What the window shows: the open pages, and over them the toast.
import QtQuick
import portal

Item {
    readonly property Item pages: pages

    anchors.fill: parent

    Rectangle {
        anchors.fill: parent
        color: Theme.page
    }

    Item {
        id: pages

        anchors.fill: parent
    }

    Loader {
        anchors.fill: parent
        active: App.waiting.shown
        sourceComponent: LoadingOverlay {
            objectName: "waiting"
            blocking: false
            ofPage: false
            text: "请稍候"
        }
    }

    Toast {
        anchors.fill: parent
    }
}
