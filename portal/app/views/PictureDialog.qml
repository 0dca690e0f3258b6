// The app's standard prompt: a picture across its top, a title, a message that scrolls, a gold button and a grey link.
import QtQuick
import portal

Item {
    id: dialog

    required property var logic
    readonly property bool stays: logic.closeBelow // a tap beside it; it has a button for that
    readonly property real screenHeight: parent ? parent.height : 0
    // What the message's box may take: two fifths of the screen, and in a low window what the other parts leave.
    readonly property real others: [heading, extra, main, second].reduce((sum, part) => part.visible ? sum + part.height + 12 : sum, picture.height + 40 + (logic.closeBelow ? 56 : 0))
    readonly property real longest: Math.max(40, Math.min(screenHeight * 0.4, screenHeight - others - 16))
    readonly property int lines: App.estimateLineCount(Math.floor(width - 37), 12, logic.message)

    implicitWidth: parent ? App.dialogWidth(parent.width, parent.height) : 272
    implicitHeight: card.y + card.height + (logic.closeBelow ? 56 : 0)

    SkinImage {
        id: picture

        width: parent.width
        height: width * 162 / 640
        name: dialog.logic.picture
    }

    Rectangle {
        id: card

        y: picture.height - 12
        z: -1
        width: parent.width
        height: body.height + 12 + 12 + 16
        radius: 12
        color: Theme.dialog

        Rectangle { // joins the card to the picture
            width: parent.width
            height: 12
            color: Theme.dialog
        }

        Column {
            id: body

            y: 24
            width: parent.width
            spacing: 12

            AppText {
                id: heading

                anchors.horizontalCenter: parent.horizontalCenter
                width: Math.min(implicitWidth, parent.width - 32)
                text: dialog.logic.title
                color: Theme.dialogTitle
                font.pixelSize: 17
                font.bold: true
                elide: Text.ElideRight
            }

            ScrollBody {
                id: messageBox

                objectName: "messageBox"
                visible: dialog.logic.message !== ""
                x: 18
                width: parent.width - 29
                height: Math.max(19.2, Math.min(message.implicitHeight, dialog.longest))
                thumbHeight: dialog.lines * 19.2 > dialog.longest ? 1000 / dialog.lines : 0

                AppText {
                    id: message

                    objectName: "message"
                    width: parent.width
                    text: dialog.logic.message
                    color: Theme.dialogText
                    font.pixelSize: 12
                    lines: 1.6
                    wrapMode: Text.Wrap
                    horizontalAlignment: dialog.logic.centred && lineCount === 1 ? Text.AlignHCenter : Text.AlignLeft
                }
            }

            Item {
                id: extra

                x: 16
                width: parent.width - 32
                visible: dialog.logic.hasContent
                height: childrenRect.height
                onChildrenChanged: {
                    if (children.length > 0)
                        children[0].width = Qt.binding(() => width);
                }
                Component.onCompleted: dialog.logic.placeContent(this)
            }

            GoldButton {
                id: main

                objectName: "main"
                x: 18
                width: parent.width - 36
                text: dialog.logic.mainText
                colors: dialog.logic.buttonColors.length ? dialog.logic.buttonColors : Theme.gold
                onTapped: dialog.logic.choose(1)
            }

            TextButton {
                id: second

                objectName: "second"
                visible: dialog.logic.secondText !== ""
                width: parent.width
                height: 24
                text: dialog.logic.secondText
                color: Theme.dialogLink
                font.pixelSize: 13
                throttle: 2000
                onTapped: dialog.logic.choose(2)
            }
        }
    }

    IconButton {
        visible: dialog.logic.closeBelow
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.bottom: parent.bottom
        width: 32
        height: 32
        name: "mission_lobby/mission_content_closed"
        onTapped: dialog.logic.close()
    }
}
