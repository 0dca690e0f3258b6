// One board of the rankings: the first ones have pictures for their rank.
import QtQuick
import portal

Rectangle {
    id: card

    property var board

    signal chosen(int entry)

    width: 230
    height: Math.min(474, 52 + 43 * list.count)
    radius: 10
    color: Theme.card

    NetImage {
        width: parent.width
        height: 44
        radius: 10
        placeholder: "bang_bg"
        error: "bang_bg"
        url: card.board.bottomPic
    }

    AppText {
        x: 35
        y: 10
        width: parent.width - x - 10
        text: card.board.name
        color: Theme.title
        font.pixelSize: 16
        font.bold: true
        elide: Text.ElideRight
    }

    ListView {
        id: list

        x: 10
        y: 44
        width: parent.width - 20
        height: parent.height - y
        boundsBehavior: Flickable.StopAtBounds
        clip: true
        model: card.board.appBillboardContentReqBOS

        delegate: Item {
            id: row

            required property int index
            required property var modelData

            width: list.width
            height: 43

            NetImage {
                x: 2
                anchors.verticalCenter: parent.verticalCenter
                visible: row.modelData.digitalPic !== ""
                width: 16
                height: 17
                fit: "fill"
                placeholder: "transparent"
                url: row.modelData.digitalPic
            }

            AppText {
                x: 2
                anchors.verticalCenter: parent.verticalCenter
                width: 18
                visible: row.modelData.digitalPic === ""
                text: row.index + 1
                horizontalAlignment: Text.AlignHCenter
                color: Theme.hint
                font.pixelSize: 13
            }

            AppText {
                x: 30
                anchors.verticalCenter: parent.verticalCenter
                width: parent.width - x
                text: row.modelData.groupName
                color: Theme.title
                font.pixelSize: 15
                elide: Text.ElideRight
            }

            Rectangle {
                visible: row.index < list.count - 1
                anchors.bottom: parent.bottom
                width: parent.width
                height: 0.5
                color: Theme.divider
            }

            TapArea {
                objectName: "rank" + row.index
                onTapped: card.chosen(row.index)
            }
        }
    }
}
