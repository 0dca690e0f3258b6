// Copies a line of text. A tap anywhere else takes it away.
import QtQuick
import portal

MouseArea {
    id: area

    required property var logic

    width: parent ? parent.width : 0
    height: parent ? parent.height : 0
    onClicked: logic.close()

    Rectangle {
        x: Math.max(8, Math.min(area.logic.place.x - width / 2, area.width - width - 8))
        y: area.logic.place.y
        width: 60
        height: 38
        radius: 6
        color: Theme.dialog
        border.color: Theme.dialogLine

        AppText {
            anchors.centerIn: parent
            text: "复制"
            color: Theme.dialogTitle
            font.pixelSize: 16
        }

        TapArea {
            objectName: "copyLine"
            onTapped: area.logic.copy()
        }
    }
}
