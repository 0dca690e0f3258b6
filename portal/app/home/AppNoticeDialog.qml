// The operators' notice: text that may break anywhere, and one or two buttons of equal size.
import QtQuick
import portal

DialogCard {
    id: card

    required property var logic
    readonly property real mostHeight: parent ? parent.height / 5 : 160

    height: body.y + body.height + 20

    SkinImage {
        id: head

        width: parent.width
        height: width * 110 / 640
        name: "app_notice_header"

        AppText {
            anchors.centerIn: parent
            text: "公告"
            color: "#FFFFFF"
            font.pixelSize: 17
            font.bold: true
        }
    }

    Column {
        id: body

        x: 20
        y: head.height + 16
        width: parent.width - 40
        spacing: 18

        ScrollBody {
            width: parent.width
            height: Math.max(2 * 21, Math.min(message.implicitHeight, card.mostHeight))

            AppText {
                id: message

                objectName: "message"
                width: parent.width
                text: card.logic.text
                color: Theme.dialogText
                lines: 1.5
                wrapMode: Text.Wrap
            }
        }

        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            spacing: 12

            GoldButton {
                objectName: "second"
                visible: text !== ""
                width: 106
                height: 36
                fontSize: 14
                weight: Font.Normal
                text: card.logic.secondText
                colors: [Theme.dialog]
                textColor: Theme.dialogText
                borderColor: "#CCCCCC"
                onTapped: card.logic.choose(2)
            }

            GoldButton {
                objectName: "main"
                width: 106
                height: 36
                fontSize: 14
                text: card.logic.mainText
                onTapped: card.logic.choose(1)
            }
        }
    }
}
