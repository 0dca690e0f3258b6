// An entry of the user's own tab: a picture with its name, and a mark or a number for what is new.
import QtQuick
import portal

Item {
    id: cell

    property string name
    property bool marked: false
    property int count: 0

    signal tapped

    implicitHeight: 53.5

    SkinImage {
        anchors.horizontalCenter: parent.horizontalCenter
        width: 64.5
        height: 53.5
        name: "user_information/" + cell.name
    }

    Rectangle {
        visible: cell.marked
        anchors.right: parent.right
        anchors.rightMargin: 16
        y: 2
        width: 7
        height: 7
        radius: 3.5
        color: "#F65240"
    }

    Rectangle {
        visible: cell.count > 0
        anchors.left: parent.horizontalCenter
        anchors.leftMargin: 6
        y: -2
        width: Math.max(15, number.implicitWidth + 8)
        height: 15
        radius: 8
        color: "#F65240"

        AppText {
            id: number

            objectName: cell.objectName + "Count"
            anchors.centerIn: parent
            text: cell.count >= 99 ? "99+" : cell.count
            color: "#FFFFFF"
            font.pixelSize: 11
        }
    }

    TapArea {
        onTapped: cell.tapped()
    }
}
