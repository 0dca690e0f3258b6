// All servers of a version.
import QtQuick
import portal

Page {
    id: page

    title: logic.title

    ListView {
        id: list

        objectName: "servers"
        anchors.fill: parent
        model: page.logic.rows
        boundsBehavior: Flickable.StopAtBounds
        Component.onCompleted: {
            if (page.logic.first > 0)
                positionViewAtIndex(page.logic.first, ListView.Beginning);
        }

        delegate: Rectangle {
            id: server

            required property int index
            required property var model

            width: list.width
            height: 66
            color: Theme.card

            SkinImage {
                id: sign

                x: 16
                y: 13
                width: 16
                height: 16
                name: "profile_time_icon"
            }

            AppText {
                anchors.left: sign.right
                anchors.leftMargin: 6
                y: 11
                width: parent.width - x - 110
                text: server.model.name
                color: Theme.title
                font.pixelSize: 15
                elide: Text.ElideRight
            }

            ServerTime {
                x: 16
                y: 37
                row: server.model
            }

            GoldButton {
                objectName: "start" + server.index
                anchors.right: parent.right
                anchors.rightMargin: 16
                anchors.verticalCenter: parent.verticalCenter
                width: 80
                height: 30
                fontSize: 13
                throttle: 2000
                text: "开始游戏"
                onTapped: page.logic.start(server.index)
            }

            Rectangle {
                visible: server.index < list.count - 1
                x: 16
                anchors.bottom: parent.bottom
                width: parent.width - 32
                height: 1
                color: Theme.divider
            }
        }

        footer: Item {
            width: list.width
            height: 60

            AppText {
                anchors.centerIn: parent
                text: "我可是有底线的~"
                color: Theme.hint
                font.pixelSize: 12
            }
        }
    }
}
