import QtQuick
import portal

Rectangle {
    id: page

    required property var logic

    width: parent ? parent.width : 0
    height: parent ? parent.height : 0
    color: "#1F1F1F"

    SkinImage {
        id: picture

        readonly property real shape: implicitWidth > 0 ? implicitHeight / implicitWidth : 1

        anchors.verticalCenter: parent.verticalCenter
        anchors.verticalCenterOffset: -48
        width: parent.width
        height: width * (page.logic.cover ? shape : 0.78)
        name: page.logic.picture
    }

    SkinImage {
        x: 16
        y: 54
        width: 24
        height: 24
        name: "ic_appeal_img_example_close"
    }

    TapArea {
        objectName: "preview"
        onTapped: page.logic.close()
    }
}
