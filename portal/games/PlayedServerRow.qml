// A server with the role there, and the ways to play on.
import QtQuick
import portal

Rectangle {
    id: row

    required property var model
    property bool editing: false

    signal played
    signal playedOnCloud

    color: Theme.sunken

    Column {
        x: 14
        anchors.verticalCenter: parent.verticalCenter
        width: (buttons.visible ? buttons.x : parent.width) - 22
        spacing: 5

        Line {
            picture: "played_server_tip"
            text: row.model.title
            color: Theme.text
        }

        Line {
            visible: text !== ""
            picture: row.model.icon
            text: row.model.role
        }

        Line {
            visible: row.model.merged
            picture: "server_old_info"
            text: row.model.detail
        }
    }

    Row {
        id: buttons

        anchors.right: parent.right
        anchors.rightMargin: 14
        anchors.verticalCenter: parent.verticalCenter
        visible: !row.editing
        spacing: 8

        Button {
            objectName: "playOnCloud"
            visible: row.model.hasCloud
            width: 60
            text: row.model.onCloud ? "挂机中" : "云挂机"
            colors: row.model.onCloud ? [Theme.disabled] : Theme.dark ? ["#EBBF7B", "#DAA45A"] : ["#504107", "#211300"]
            textColor: row.model.onCloud ? Theme.disabledText : Theme.dark ? "#2F2F2F" : "#FFFFFF"
            onTapped: row.playedOnCloud()
        }

        Button {
            objectName: "play"
            width: 52
            text: row.model.open ? "开玩" : "维护"
            colors: !row.model.open ? [Theme.disabled] : Theme.dark ? ["#514A40", "#393534"] : ["#EBBF7B", "#DAA45A"]
            textColor: !row.model.open ? Theme.disabledText : Theme.dark ? "#F6E1B6" : "#3D2500"
            onTapped: row.played()
        }
    }

    component Button: GoldButton {
        height: 28.5
        radius: 4
        fontSize: 13
        weight: Font.Normal
        throttle: 500
    }

    component Line: Item {
        id: line

        property string picture
        property alias text: label.text
        property alias color: label.color

        width: parent.width
        height: 16

        SkinImage {
            width: 14
            height: 14
            visible: line.picture !== ""
            anchors.verticalCenter: parent.verticalCenter
            name: line.picture || "played_server_tip"
        }

        AppText {
            id: label

            x: 20
            width: parent.width - 20
            anchors.verticalCenter: parent.verticalCenter
            color: Theme.hint
            font.pixelSize: 12
            elide: Text.ElideRight
        }
    }
}
