// A row of the user centre's lists: icon, title, a line below it, and what stands at its end.
import QtQuick
import portal

Rectangle {
    id: row

    property string title
    property string detail
    property string icon
    property string value
    property bool risky: false // a red dot after the value
    property bool showArrow: false
    property bool showDivider: false
    property int throttle: 0
    default property alias trailing: more.data // after the value, before the arrow

    signal tapped

    implicitWidth: parent ? parent.width : 0
    implicitHeight: detail === "" ? 52 : 64
    color: area.pressed ? Theme.sunken : Theme.card

    TapArea { // below the row's own buttons
        id: area

        throttle: row.throttle
        once: true
        onTapped: row.tapped()
    }

    SkinImage {
        id: picture

        visible: row.icon !== ""
        x: 16
        anchors.verticalCenter: parent.verticalCenter
        width: visible ? 20 : 0
        height: 20
        name: visible ? row.icon : "back"
    }

    Column {
        id: texts

        anchors.left: picture.right
        anchors.leftMargin: row.icon === "" ? 0 : 10
        anchors.right: end.left
        anchors.rightMargin: 12
        anchors.verticalCenter: parent.verticalCenter
        spacing: 4

        AppText {
            width: parent.width
            text: row.title
            font.pixelSize: 16
            elide: Text.ElideRight
        }

        AppText {
            visible: text !== ""
            width: parent.width
            text: row.detail
            color: Theme.hint
            font.pixelSize: 12
            elide: Text.ElideRight
        }
    }

    Row {
        id: end

        anchors.right: parent.right
        anchors.rightMargin: 16
        anchors.verticalCenter: parent.verticalCenter
        spacing: 6

        AppText {
            objectName: row.objectName + "Value"
            anchors.verticalCenter: parent.verticalCenter
            visible: text !== ""
            text: row.value
            color: Theme.hint
        }

        Rectangle {
            objectName: row.objectName + "Risk"
            anchors.verticalCenter: parent.verticalCenter
            visible: row.risky
            width: 8
            height: 8
            radius: 4
            color: "#E5402E"
        }

        Row {
            id: more

            anchors.verticalCenter: parent.verticalCenter
        }

        SkinImage {
            visible: row.showArrow
            anchors.verticalCenter: parent.verticalCenter
            width: 16
            height: 16
            name: "row_arrow"
        }
    }

    Rectangle {
        visible: row.showDivider
        x: texts.x
        anchors.bottom: parent.bottom
        width: parent.width - x
        height: 1
        color: Theme.divider
    }
}
