// Servers by the day on which they open: today, later, before.
import QtQuick
import portal

Item {
    id: calendar

    required property var logic

    SegmentTabs {
        id: tabs

        anchors.horizontalCenter: parent.horizontalCenter
        y: 6
        labels: ["今日开区", "未来开区", "历史开区"]
        selected: calendar.logic.current
        onChosen: index => pages.show(index)
    }

    TabPages {
        id: pages

        objectName: "calendarPages"
        anchors.fill: parent
        anchors.topMargin: tabs.height + 10
        pages: 3
        onCurrentIndexChanged: calendar.logic.current = currentIndex

        delegate: LazyTab {
            id: side

            sourceComponent: OpenServerList {
                logic: calendar.logic.lists[side.index]
            }
        }
    }
}
