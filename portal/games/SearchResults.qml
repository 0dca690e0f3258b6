// Servers and versions that were found, beside each other when there are both.
import QtQuick
import portal

Item {
    id: results

    required property var logic
    readonly property bool hasServers: logic.servers.rows.count > 0
    readonly property bool hasVersions: logic.versions.rows.count > 0
    readonly property bool both: logic.shownKind === 0 && hasServers && hasVersions
    readonly property bool showsServers: logic.shownKind === 1 || (logic.shownKind === 0 && hasServers)
    readonly property bool empty: logic.shownKind === 1 ? !hasServers : logic.shownKind === 2 ? !hasVersions : !hasServers && !hasVersions

    Row {
        id: tabs

        x: 16
        visible: results.both
        height: visible ? 46 : 0
        spacing: 20

        Repeater {
            model: [["开服列表", results.logic.servers.total], ["版本大厅", results.logic.versions.total]]

            Item {
                id: tab

                required property int index
                required property var modelData
                readonly property bool on: index === pages.currentIndex

                width: name.width + badge.width + 6
                height: tabs.height

                AppText {
                    id: name

                    anchors.verticalCenter: parent.verticalCenter
                    text: tab.modelData[0]
                    color: tab.on ? Theme.title : Theme.textSoft
                    font.pixelSize: 16
                    font.bold: tab.on
                }

                Rectangle {
                    id: badge

                    anchors.left: name.right
                    anchors.leftMargin: 4
                    anchors.verticalCenter: parent.verticalCenter
                    width: total.implicitWidth + 10
                    height: 17
                    radius: 8.5
                    color: Theme.chip

                    AppText {
                        id: total

                        anchors.centerIn: parent
                        text: tab.modelData[1] > 99 ? "99+" : tab.modelData[1]
                        color: Theme.textSoft
                        font.pixelSize: 12
                    }
                }

                Rectangle {
                    visible: tab.on
                    x: (name.width - width) / 2
                    anchors.bottom: parent.bottom
                    anchors.bottomMargin: 4
                    width: 24
                    height: 4
                    radius: 2
                    color: Theme.goldBottom
                }

                TapArea {
                    objectName: "found" + tab.index
                    onTapped: pages.show(tab.index)
                }
            }
        }
    }

    TabPages {
        id: pages

        objectName: "foundPages"
        anchors.fill: parent
        anchors.topMargin: tabs.height
        visible: !results.empty
        pages: results.both ? 2 : 1

        delegate: LazyTab {
            sourceComponent: results.both ? (index === 0 ? servers : versions) : results.showsServers ? servers : versions
        }
    }

    Component {
        id: servers

        RefreshList {
            id: found

            logic: results.logic.servers
            classicHeader: false
            completedText: "区服信息已更新"
            readyHint: "更多推荐版本，请点击搜索框"
            endText: "没有更多啦~"
            view.reuseItems: true

            delegate: GameCardView {
                width: found.width
                logic: found.logic
            }
        }
    }

    Component {
        id: versions

        RefreshList {
            id: found

            logic: results.logic.versions
            classicHeader: false
            classicFooter: false
            endText: "没有更多啦~"

            delegate: VersionCardView {
                width: found.width
                logic: found.logic
            }
        }
    }

    EmptyView {
        visible: results.empty
        anchors.horizontalCenter: parent.horizontalCenter
        y: 100
        text: results.logic.failed ? "加载失败，请检查网络是否正常~" : results.logic.emptyText
        action: results.logic.failed ? "重新加载" : ""
        onTapped: results.logic.searchAgain()
    }
}
