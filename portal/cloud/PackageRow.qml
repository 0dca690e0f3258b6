// Packages side by side. With `follows`, a chosen one moves into view.
import QtQuick
import portal

ListView {
    id: row

    required property var packages
    property int selected: -1 // by its id, or with `byPlace` by its place
    property bool byPlace: false
    property bool renews: false
    property bool upgrades: false
    property bool follows: false

    signal chosen(int choice)

    implicitHeight: 132
    orientation: ListView.Horizontal
    boundsBehavior: Flickable.StopAtBounds
    leftMargin: 16
    rightMargin: 16
    spacing: 10
    clip: true
    cacheBuffer: 2000
    model: packages

    delegate: PackageCard {
        id: card

        required property int index

        objectName: row.objectName + index
        selected: (row.byPlace ? index : modelData.id) === row.selected
        renews: row.renews
        upgrades: row.upgrades
        onTapped: {
            row.chosen(row.byPlace ? card.index : card.modelData.id);
            if (row.follows)
                row.reveal(card.x, card.width);
        }
    }

    function reveal(x, width) {
        const left = x - contentX;
        if (left >= 0 && left + width <= row.width)
            return;
        sliding.to = left < 0 ? -leftMargin : Math.min(x + width - row.width + rightMargin, contentWidth - row.width + rightMargin);
        sliding.restart();
    }

    NumberAnimation {
        id: sliding

        target: row
        property: "contentX"
        duration: 100
    }
}
