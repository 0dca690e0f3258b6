// The version hall as a tab of its own.
import QtQuick
import portal

Rectangle {
    id: page

    required property var logic

    color: Theme.page

    HallHeader {
        id: header

        head: page.logic.head
        caption: page.logic.caption
        onSearched: page.logic.search()
    }

    VersionHall {
        anchors.fill: parent
        anchors.topMargin: header.height
        logic: page.logic
        swipes: true
    }
}
