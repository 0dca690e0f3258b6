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
        visible: view.marked
        anchors.right: parent.right
        width: 7
        height: 7
        radius: 3.5
        color: "#F65240"
    }
}
