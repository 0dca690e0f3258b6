// A bar under a thin line, for the link at the end of a card.
import QtQuick
import portal

Item {
    id: bar

    default property alias content: body.data

    implicitWidth: parent ? parent.width * 0.8 : 0
    implicitHeight: 70

    Rectangle {
        y: 24
        width: parent.width
        height: 0.5
        color: Theme.rule
    }

    Item {
        id: body

        y: 24
        width: parent.width
        height: 46
    }
}
