// Pages beside each other, changed by a swipe or by setting `currentIndex`. All of them stay alive.
import QtQuick

ListView {
    id: view

    property alias pages: view.model
    property bool swipes: true

    orientation: ListView.Horizontal
    snapMode: ListView.SnapOneItem
    highlightRangeMode: ListView.StrictlyEnforceRange
    highlightMoveDuration: 250
    boundsBehavior: Flickable.StopAtBounds
    cacheBuffer: 10000
    clip: true
    interactive: swipes && !turn.running // a swipe that begins while it turns would leave it between two pages
    onCurrentIndexChanged: {
        if (!moving)
            turn.restart();
    }

    Timer {
        id: turn

        interval: view.highlightMoveDuration
    }
}
