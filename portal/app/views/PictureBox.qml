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

    Image {
        anchors.fill: parent
        source: box.width > 0 ? App.picture(Skin.url(box.name, box.format, Theme.dark), "", box.fit, box.radius) : ""
        sourceSize: Qt.size(Math.ceil(box.width), Math.ceil(box.height))
    }

    Item {
        id: inside

        anchors.fill: parent
        anchors.margins: box.inset
    }
}
