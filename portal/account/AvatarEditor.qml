// A photo under a round frame. What is in the frame becomes the avatar.
import QtQuick
import portal

Rectangle {
    id: editor

    required property var logic
    readonly property var crop: logic.crop
    readonly property real side: Math.min(width, height) - 40

    color: "#000000"
    clip: true
    onSideChanged: crop.side = side

    PhotoView {
        width: editor.crop.size.width
        height: editor.crop.size.height
        x: editor.width / 2 + editor.crop.offset.x - width / 2
        y: editor.height / 2 + editor.crop.offset.y - height / 2
        rotation: editor.crop.angle
        scale: editor.crop.scale
        photo: editor.crop.photo
    }

    Rectangle { // all around the frame
        readonly property real around: Math.max(editor.width, editor.height)

        anchors.centerIn: parent
        width: editor.side + 2 * around
        height: width
        radius: width / 2
        color: "transparent"
        border.width: around
        border.color: "#59000000"
    }

    Rectangle {
        anchors.centerIn: parent
        width: editor.side
        height: width
        radius: width / 2
        color: "transparent"
        border.width: 1
        border.color: "#FFFFFF"
    }

    MultiPointTouchArea {
        id: fingers

        objectName: "fingers"
        anchors.fill: parent
        maximumTouchPoints: 2
        touchPoints: [
            TouchPoint {
                id: one
            },
            TouchPoint {
                id: two
            }
        ]
        onUpdated: {
            if (one.pressed && two.pressed) {
                const now = Math.hypot(one.x - two.x, one.y - two.y);
                const before = Math.hypot(one.previousX - two.previousX, one.previousY - two.previousY);
                editor.crop.move((one.x - one.previousX + two.x - two.previousX) / 2, (one.y - one.previousY + two.y - two.previousY) / 2, before > 0 ? now / before : 1);
            } else {
                const finger = one.pressed ? one : two;
                editor.crop.move(finger.x - finger.previousX, finger.y - finger.previousY, 1);
            }
        }
        onReleased: editor.crop.release()
    }

    WheelHandler {
        onWheel: event => editor.crop.zoom(event.angleDelta.y > 0 ? -0.05 : 0.05)
    }

    IconButton {
        objectName: "rotate"
        x: 20
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 116
        width: 21
        height: 21
        name: "rotate"
        onTapped: editor.crop.turn()
    }

    Rectangle {
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 86
        width: parent.width
        height: 0.5
        color: "#808080"
    }

    Action {
        objectName: "cancelAvatar"
        x: 12
        text: "取消"
        onTapped: editor.logic.closeAvatarEditor()
    }

    Action {
        objectName: "saveAvatar"
        anchors.right: parent.right
        anchors.rightMargin: 12
        text: "保存"
        onTapped: editor.logic.saveAvatar()
    }

    LoadingOverlay {
        loading: editor.logic.busy
    }

    component Action: TextButton {
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 32
        color: "#FFFFFF"
        font.pixelSize: 16
    }
}
