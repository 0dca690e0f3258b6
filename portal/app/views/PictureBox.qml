// A box over a picture of the app, with rounded corners. Children lie inside `inset`.
import QtQuick
import portal

Item {
    id: box

    property string name
    property string format: "png"
    property string fit: "fill"
    property real radius: 0
    property real inset: 0
    default property alias content: inside.data

    Loader {
        anchors.fill: parent
        sourceComponent: box.radius > 0 ? rounded : plain
    }

    Component { // there at once; only corners are cut on another thread
        id: plain

        SkinImage {
            name: box.name
            format: box.format
            fit: box.fit
        }
    }

    Component {
        id: rounded

        Image {
            source: box.width > 0 ? App.picture(Skin.url(box.name, box.format, Theme.dark), "", box.fit, box.radius) : ""
            sourceSize: Qt.size(Math.ceil(box.width), Math.ceil(box.height))
        }
    }

    Item {
        id: inside

        anchors.fill: parent
        anchors.margins: box.inset
    }
}
