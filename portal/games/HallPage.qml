// The calendar of servers and the version hall under one head.
import QtQuick
import portal

Rectangle {
    id: page

    required property var logic

    color: Theme.page

    HallHeader {
        id: header

        head: page.logic.versions.head

        Row {
            height: parent.height
            spacing: 16

            Repeater {
                model: ["开服表", "版本大厅"]

                Item {
                    id: tab

                    required property int index
                    required property string modelData
                    readonly property bool on: index === page.logic.pageIndex

                    width: name.implicitWidth
                    height: parent.height

                    AppText {
                        id: name

                        anchors.bottom: parent.bottom
                        anchors.bottomMargin: 6
                        text: tab.modelData
                        color: tab.on ? Theme.title : Theme.textSoft
                        font.pixelSize: tab.on ? 20 : 16
                        font.bold: tab.on
                    }

                    Rectangle {
                        visible: tab.on
                        anchors.bottom: parent.bottom
                        anchors.horizontalCenter: parent.horizontalCenter
                        width: 28
                        height: 4
                        radius: 2
                        color: Theme.goldBottom
                    }

                    TapArea {
                        objectName: "hall" + tab.index
                        onTapped: pages.show(tab.index)
                    }
                }
            }
        }

        SearchEntry {
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            width: 82
            height: 32
            text: "搜索"
            onTapped: page.logic.search()
        }
    }

    TabPages {
        id: pages

        objectName: "hallPages"
        anchors.fill: parent
        anchors.topMargin: header.height
        pages: 2
        highlightMoveDuration: 300
        onCurrentIndexChanged: page.logic.pageIndex = currentIndex

        Connections {
            function onPageIndexChanged() {
                pages.currentIndex = page.logic.pageIndex;
            }

            target: page.logic
        }

        delegate: LazyTab {
            id: side

            sourceComponent: index === 0 ? servers : versions
        }

        Component {
            id: servers

            OpenCalendar {
                logic: page.logic.calendar
            }
        }

        Component {
            id: versions

            VersionHall {
                logic: page.logic.versions
            }
        }
    }
}
