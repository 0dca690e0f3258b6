// A user's round picture, with a frame around it where one is given.
import QtQuick
import portal

Item {
    id: view

    property string url
    property string frame
    property real inset: 0
    property bool marked: false

    NetImage {
        anchors.fill: parent
        anchors.margins: view.inset
        radius: width / 2
        placeholder: "head"
        error: "head"
        url: view.url
    }

    Loader {
        anchors.fill: parent
        active: view.frame !== ""
        sourceComponent: SkinImage {
            name: view.frame
        }
    }

    Rectangle {
        readonly property real reach: (view.width / 2 - view.inset) * 0.71 // on the picture's edge

        visible: view.marked
        x: view.width / 2 + reach - width / 2
        y: view.height / 2 - reach - height / 2
        width: 7
        height: 7
        radius: 3.5
        color: "#F65240"
    }
}
