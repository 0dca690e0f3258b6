// The way to the messages, with the number of unread ones.
import QtQuick
import portal

Item {
    id: icon

    signal tapped

    implicitWidth: 28
    implicitHeight: 24

    SkinImage {
        width: 24
        height: 24
        name: "home_message_icon"
    }

    Rectangle {
        visible: User.messageHintCount > 0
        anchors.right: parent.right
        anchors.rightMargin: -4
        y: -5
        width: Math.max(14, count.implicitWidth + 6)
        height: 14
        radius: 7
        color: "#F65240"

        AppText {
            id: count

            anchors.centerIn: parent
            text: User.messageHintCount >= 99 ? "99+" : User.messageHintCount
            color: "#FFFFFF"
            font.pixelSize: 10
        }
    }

    TapArea {
        objectName: "messages"
        anchors.margins: -8
        onTapped: icon.tapped()
    }
}
