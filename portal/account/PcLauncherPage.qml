import QtQuick
import portal

Page {
    title: "电脑版登录器"

    Flickable {
        anchors.fill: parent
        contentHeight: content.height
        boundsBehavior: Flickable.StopAtBounds

        Image {
            id: content

            width: parent.width
            height: implicitWidth > 0 ? width * implicitHeight / implicitWidth : width
            source: Skin.url("play_in_pc_content", "png", Theme.dark)
            sourceSize.width: width
        }
    }
}
