import QtQuick
import portal

Item {
    id: dialog

    required property var logic
    readonly property var texts: logic.texts

    width: (parent ? parent.width : 390) * 0.785
    height: card.height + (logic.closes ? 56 : 0)

    Rectangle {
        id: card

        width: parent.width
        height: body.y + body.height + 20
        radius: 12
        color: Theme.dialog

        PictureBox {
            id: head

            width: parent.width
            height: width * 0.3
            name: "mission_lobby/take_task_success_tilte"

            Column {
                anchors.centerIn: parent
                spacing: 4

                AppText {
                    objectName: "resultTitle"
                    anchors.horizontalCenter: parent.horizontalCenter
                    text: dialog.texts[0]
                    color: "#FFFFFF"
                    font.pixelSize: 20
                    font.bold: true
                }

                AppText {
                    anchors.horizontalCenter: parent.horizontalCenter
                    text: dialog.texts[1]
                    color: "#FFFFFF"
                    font.pixelSize: 12
                }
            }
        }

        Column {
            id: body

            x: 20
            y: head.height + 20
            width: parent.width - 40
            spacing: 10

            AppText {
                width: parent.width
                horizontalAlignment: Text.AlignHCenter
                text: dialog.texts[2]
                color: Theme.dialogTitle
                font.pixelSize: dialog.texts[3] === "" ? 20 : 16
                font.bold: true
                wrapMode: Text.Wrap
            }

            AppText {
                visible: text !== ""
                width: parent.width
                horizontalAlignment: Text.AlignHCenter
                text: dialog.texts[3]
                color: Theme.dialogLink
            }

            Item {
                width: 1
                height: 6
            }

            Row {
                spacing: 12

                GoldButton {
                    objectName: "resultLeft"
                    width: (body.width - 12) / 2
                    height: 40
                    fontSize: 14
                    colors: ["#FFFFFF"]
                    borderColor: "#CCCCCC"
                    textColor: "#555555"
                    text: dialog.texts[4]
                    onTapped: dialog.logic.close(1)
                }

                GoldButton {
                    objectName: "resultRight"
                    width: (body.width - 12) / 2
                    height: 40
                    fontSize: 14
                    colors: ["#FDA13C", "#F4702A"]
                    textColor: "#FFFFFF"
                    text: dialog.texts[5]
                    onTapped: dialog.logic.close(2)
                }
            }
        }
    }

    IconButton {
        visible: dialog.logic.closes
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.bottom: parent.bottom
        width: 32
        height: 32
        name: "mission_lobby/mission_content_closed"
        onTapped: dialog.logic.close()
    }
}
