import QtQuick
import portal

Rectangle {
    id: sheet

    required property var logic

    implicitWidth: parent ? parent.width : 0
    implicitHeight: 152 + 16
    color: Theme.page

    Column {
        width: parent.width

        Choice {
            objectName: "camera"
            text: "拍照"
            onTapped: sheet.logic.take()
        }

        Rectangle {
            width: parent.width
            height: 1
            color: Theme.divider
        }

        Choice {
            objectName: "album"
            text: "从相册中选择"
            onTapped: sheet.logic.pick()
        }

        Item {
            width: 1
            height: 8
        }

        Choice {
            objectName: "cancel"
            text: "取消"
            onTapped: sheet.logic.close()
        }
    }

    component Choice: Rectangle {
        id: choice

        property alias text: label.text

        signal tapped

        width: parent.width
        height: 48
        color: Theme.card

        TextButton {
            id: label

            anchors.fill: parent
            font.pixelSize: 16
            onTapped: choice.tapped()
        }
    }
}
