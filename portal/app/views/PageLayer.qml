// Holds one page, sheet or dialog: moves it in and out, dims what is below and keeps taps from it.
import QtQuick
import portal

FocusScope {
    id: layer

    required property int kind // as PageKind in router.h
    required property var entry
    property Item page: null
    property Item above: null // the next page over this one
    property real away: 1 // 1 outside the screen, 0 in place
    property bool isGone: false
    readonly property bool isPage: kind < 2
    readonly property Item slot: holder

    signal gone

    function enter(animated) {
        if (animated)
            move.start();
        else
            away = 0;
    }

    function leave(animated) {
        App.waiting.cover(layer, false);
        if (isPage)
            enabled = false;
        else
            holder.enabled = false;
        move.stop();
        move.ends = true;
        move.to = animated ? 1 : away; // otherwise it waits until the page above covers it
        move.start();
    }

    anchors.fill: parent
    visible: !above || above.away > 0
    Component.onCompleted: App.waiting.cover(layer, kind === 3) // it waits for the user, not the other way round
    onPageChanged: {
        if (!page)
            return;
        if (isPage)
            page.anchors.fill = holder;
        else if (kind === 2)
            page.anchors.bottom = holder.bottom;
        else if (kind < 5)
            page.anchors.centerIn = holder;
        if (kind === 2)
            page.anchors.horizontalCenter = holder.horizontalCenter;
    }

    NumberAnimation {
        id: move

        property bool ends: false

        target: layer
        property: "away"
        to: 0
        duration: 250
        easing.type: Easing.OutCubic
        onFinished: {
            if (!ends)
                return;
            layer.isGone = true;
            layer.gone();
        }
    }

    Rectangle {
        anchors.fill: parent
        visible: !layer.isPage
        color: layer.kind >= 4 ? "transparent" : "#8a000000"
        opacity: 1 - layer.away
    }

    MouseArea {
        anchors.fill: parent
        onClicked: mouse => {
            if (!layer.isPage && !(layer.page && layer.page.stays) && App.isMeant(this, Qt.point(mouse.x, mouse.y), false))
                layer.entry.dismiss();
        }
        onWheel: wheel => wheel.accepted = true
    }

    Item {
        id: holder

        MouseArea { // a tap on a sheet isn't one beside it
            anchors.fill: layer.page
            enabled: !layer.isPage
        }

        width: layer.width
        height: layer.height
        x: layer.kind === 0 ? layer.away * width : layer.above && layer.above.kind === 0 ? (layer.above.away - 1) * width * 0.3 : 0
        y: layer.kind === 1 ? layer.away * height : layer.kind === 2 && layer.page ? layer.away * layer.page.height : 0
        opacity: layer.kind > 2 ? 1 - layer.away : 1
        scale: layer.kind > 2 ? 1 - layer.away * 0.08 : 1
    }

    MouseArea { // while it moves, the second of two quick taps isn't meant for what comes under the finger
        anchors.fill: parent
        enabled: layer.kind === 5 || move.running
        onClicked: mouse => { // it may have come to rest under the finger
            if (layer.kind === 5 && !move.running && App.isMeant(this, Qt.point(mouse.x, mouse.y), false))
                layer.entry.dismiss();
        }
    }
}
