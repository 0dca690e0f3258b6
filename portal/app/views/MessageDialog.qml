// A title or none, a message or a view of the caller's, and one or two text buttons.
import QtQuick
import portal

DialogCard {
    id: card

    required property var logic
    readonly property bool two: logic.secondText !== ""

    height: body.height + buttons.height + 41

    Column {
        id: body

        x: 20
        y: 20
        width: parent.width - 40
        spacing: 12

        AppText {
            width: parent.width
            visible: text !== ""
            text: card.logic.title
            color: Theme.dialogTitle
            font.pixelSize: 17
            font.bold: true
            horizontalAlignment: Text.AlignHCenter
            elide: Text.ElideRight
        }

        AppText {
            objectName: "message"
            width: parent.width
            visible: !card.logic.hasContent
            text: card.logic.message
            color: Theme.dialogText
            font.pixelSize: 15
            lines: 1.5
            wrapMode: Text.Wrap
            maximumLineCount: 3
            elide: Text.ElideRight
        }

        Item {
            width: parent.width
            visible: card.logic.hasContent
            height: childrenRect.height
            onChildrenChanged: {
                if (children.length > 0)
                    children[0].width = Qt.binding(() => width);
            }
            Component.onCompleted: card.logic.placeContent(this)
        }
    }

    Rectangle {
        anchors.bottom: buttons.top
        width: parent.width
        height: 1
        color: Theme.dialogLine
    }

    Row {
        id: buttons

        anchors.bottom: parent.bottom
        height: 48

        Repeater {
            model: card.two ? [card.logic.mainText, card.logic.secondText] : [card.logic.mainText]

            TextButton {
                required property int index
                required property string modelData

                objectName: index === 0 ? "main" : "second"
                width: card.width / (card.two ? 2 : 1)
                height: buttons.height
                text: modelData
                color: card.two && index === 0 ? Theme.dialogTitle : card.logic.deletes ? Theme.dialogRed : Theme.dialogGold
                font.pixelSize: 16
                onTapped: card.logic.choose(index + 1)
            }
        }
    }

    Rectangle {
        visible: card.two
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.verticalCenter: buttons.verticalCenter
        width: 1
        height: 20
        color: Theme.dialogLine
    }
}
