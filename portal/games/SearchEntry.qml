// Looks like a search field and leads to the search.
import QtQuick
import portal

Rectangle {
    id: entry

    property alias text: caption.text

    signal tapped

    radius: height / 2
    color: Theme.field

    SkinImage {
        id: glass

        x: 10
        anchors.verticalCenter: parent.verticalCenter
        width: 18
        height: 18
        name: "qwy_search_icon"
    }

    AppText {
        id: caption

        anchors.left: glass.right
        anchors.leftMargin: 6
        anchors.right: parent.right
        anchors.rightMargin: 10
        anchors.verticalCenter: parent.verticalCenter
        color: Theme.hint
        font.pixelSize: 15
        elide: Text.ElideRight
    }

    TapArea {
        objectName: "search"
        onTapped: entry.tapped()
    }
}
