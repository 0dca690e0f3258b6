// The calendar of servers as a tab of its own.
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

    OpenCalendar {
        anchors.fill: parent
        anchors.topMargin: header.height
        logic: page.logic
    }
}
