// Pages beside each other, changed by a swipe or by setting `currentIndex`. All of them stay alive.
import QtQuick

ListView {
    id: view

    property alias pages: view.model

    orientation: ListView.Horizontal
    snapMode: ListView.SnapOneItem
    highlightRangeMode: ListView.StrictlyEnforceRange
    highlightMoveDuration: 250
    boundsBehavior: Flickable.StopAtBounds
    cacheBuffer: 10000
    clip: true
}
