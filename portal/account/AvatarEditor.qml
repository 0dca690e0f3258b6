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

        property point centre // of the fingers
        property real apart: 0 // from one to the other

        // Some of their moves aren't told, so each is reckoned from the last that was.
        function follow(moves) {
            const both = one.pressed && two.pressed, finger = one.pressed ? one : two;
            const now = both ? Qt.point((one.x + two.x) / 2, (one.y + two.y) / 2) : Qt.point(finger.x, finger.y);
            const distance = both ? Math.hypot(one.x - two.x, one.y - two.y) : 0;
            if (moves)
                editor.crop.move(now.x - centre.x, now.y - centre.y, distance > 0 && apart > 0 ? distance / apart : 1);
            centre = now;
            apart = distance;
        }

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
        onPressed: follow(false)
        onUpdated: follow(true)
        onReleased: {
            follow(false);
            editor.crop.release();
        }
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
