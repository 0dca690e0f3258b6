// Pages beside each other, changed by a swipe, by `show` or by setting `currentIndex`. All of them stay alive.
import QtQuick

ListView {
    id: view

    property alias pages: view.model

    // For taps on tabs: they also count while a swipe is still on its way, which would win over `currentIndex`.
    function show(index) {
        if (index !== currentIndex)
            back.stop();
        else if (moving)
            back.start();
        cancelFlick();
        currentIndex = index;
    }

    orientation: ListView.Horizontal
    snapMode: ListView.SnapOneItem
    highlightRangeMode: ListView.StrictlyEnforceRange
    highlightMoveDuration: 250
    boundsBehavior: Flickable.StopAtBounds
    cacheBuffer: 10000
    clip: true
    onMovementStarted: back.stop()

    NumberAnimation {
        id: back

        target: view
        property: "contentX"
        to: view.currentItem ? view.currentItem.x : 0
        duration: view.highlightMoveDuration
        easing.type: Easing.InOutQuad
    }
}
