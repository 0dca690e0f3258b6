// The video over the whole screen.
import QtQuick
import portal

Rectangle {
    id: page

    required property var logic

    color: "#000000"

    VideoView {
        anchors.fill: parent
        logic: page.logic
    }

    IconButton {
        objectName: "leaveFullScreen"
        x: 16
        y: 47
        width: 20
        height: 32
        name: "version_detail_back"
        onTapped: page.logic.close()
    }
}
