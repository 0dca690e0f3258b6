// A part of a form: a heading, a star where it has to be filled in, a count, an explanation, and the fields.
import QtQuick
import portal

Rectangle {
    id: card

    property string title
    property bool needed: true
    property string count
    property string caption
    default property alias content: body.data

    implicitWidth: parent ? parent.width : 0
    implicitHeight: all.height + 32
    color: Theme.card

    Column {
        id: all

        x: 16
        y: 16
        width: parent.width - 32
        spacing: 12

        Item {
            visible: card.title !== ""
            width: parent.width
            height: 18

            AppText {
                text: App.styled([[card.title, "", true], [card.needed ? " *" : "", Theme.warning.toString()]])
                textFormat: Text.StyledText
                color: Theme.title
            }

            AppText {
                anchors.right: parent.right
                text: card.count
                color: Theme.hint
            }
        }

        AppText {
            visible: text !== ""
            width: parent.width
            text: card.caption
            color: Theme.hint
            font.pixelSize: 12
            lines: 1.6
            wrapMode: Text.Wrap
        }

        Column {
            id: body

            width: parent.width
            spacing: 12
        }
    }
}
