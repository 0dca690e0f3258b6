// The small marks behind a game's name: pictures, and words in a frame.
import QtQuick
import portal

Row {
    id: marks

    property var model: []
    property real pictureHeight: 1000 // no picture is higher

    spacing: 6

    Repeater {
        model: marks.model

        Loader {
            id: mark

            required property var modelData

            anchors.verticalCenter: parent.verticalCenter
            opacity: x + width > marks.width + 1 ? 0 : 1 // half a mark says nothing
            sourceComponent: modelData.picture !== "" ? picture : word

            Component {
                id: picture

                SkinImage {
                    readonly property real wanted: Math.min(mark.modelData.height, marks.pictureHeight)

                    width: mark.modelData.width > 0 ? mark.modelData.width : wanted
                    height: wanted
                    fit: "contain"
                    placeholder: "transparent"
                    name: mark.modelData.picture
                }
            }

            Component {
                id: word

                GradientShape {
                    readonly property bool filled: mark.modelData.fill !== ""

                    width: mark.modelData.width
                    height: mark.modelData.height
                    radius: 3
                    text: mark.modelData.label
                    fontSize: 11
                    colors: filled ? [mark.modelData.fill] : []
                    borderColors: filled ? ["#FFFFFF"] : [mark.modelData.top, mark.modelData.bottom]
                    borderWidth: filled ? 0 : 1.2
                }
            }
        }
    }
}
