// The pictures of a form, and the tile that adds some while there is room. `row` is a PictureRow.
import QtQuick
import portal

Flow {
    id: tiles

    required property var row

    spacing: 12

    Repeater {
        model: tiles.row.thumbnails

        Item {
            id: tile

            required property int index
            required property var modelData

            objectName: tiles.objectName + index
            width: 82
            height: 82
            clip: true

            PhotoView { // its middle
                readonly property real across: implicitWidth > 0 ? Math.max(82 / implicitWidth, 82 / implicitHeight) : 1

                anchors.centerIn: parent
                width: implicitWidth * across
                height: implicitHeight * across
                photo: tile.modelData
            }

            IconButton {
                objectName: tiles.objectName + "Remove" + tile.index
                anchors.right: parent.right
                width: 18
                height: 18
                name: "feedback_x"
                onTapped: tiles.row.remove(tile.index)
            }
        }
    }

    IconButton {
        objectName: tiles.objectName + "Add"
        visible: tiles.row.thumbnails.length < tiles.row.most
        width: 82
        height: 82
        name: "img_add"
        onTapped: tiles.row.pick()
    }
}
