// Entries one at a time, moving on by themselves and round at the end: banners, notices, loading pictures.
import QtQuick
import portal

Item {
    id: pager

    property var entries: []
    property Component delegate // gets `modelData` and `index`
    property bool vertical: false
    property bool swipes: true
    property bool dots: false
    property int interval: 3000
    property int duration: 400
    property alias currentIndex: view.currentIndex
    readonly property int count: entries.length

    clip: true

    PathView {
        id: view

        readonly property real extent: pager.vertical ? height : width

        anchors.fill: parent
        model: pager.entries
        delegate: pager.delegate
        interactive: pager.swipes && pager.count > 1
        pathItemCount: Math.min(pager.count, 3)
        cacheItemCount: 1
        snapMode: PathView.SnapOneItem
        highlightRangeMode: PathView.StrictlyEnforceRange
        preferredHighlightBegin: pager.count > 1 ? 0.5 : 0
        preferredHighlightEnd: preferredHighlightBegin
        highlightMoveDuration: pager.duration

        path: Path {
            id: line

            readonly property real shown: Math.min(pager.count, 3)
            readonly property real from: pager.count > 1 ? -shown / 2 * view.extent : 0
            readonly property real to: from + shown * view.extent

            startX: pager.vertical ? view.width / 2 : view.width / 2 + from
            startY: pager.vertical ? view.height / 2 + from : view.height / 2

            PathLine {
                x: pager.vertical ? view.width / 2 : view.width / 2 + line.to
                y: pager.vertical ? view.height / 2 + line.to : view.height / 2
            }
        }
    }

    Timer {
        running: pager.visible && pager.count > 1 && pager.interval > 0 && !view.dragging
        interval: pager.interval
        repeat: true
        onTriggered: view.incrementCurrentIndex()
    }

    Row {
        visible: pager.dots && pager.count > 1
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 8
        spacing: 5

        Repeater {
            model: pager.dots ? pager.count : 0

            Rectangle {
                required property int index

                width: index === view.currentIndex ? 14 : 5
                height: 5
                radius: 2.5
                color: index === view.currentIndex ? Theme.goldBottom : "#A0FFFFFF"
            }
        }
    }
}
