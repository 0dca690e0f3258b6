import QtQuick
import portal

Item {
    id: dialog

    required property var logic

    width: (parent ? parent.width : 390) * 0.74
    height: card.height + 52

    Rectangle {
        id: card

        width: parent.width
        height: head.height + body.height + 32
        radius: 12
        color: Theme.dialog

        SkinImage {
            id: head

            width: parent.width
            height: width * 0.3
            name: "invite/invite_code_top_bg"
        }

        Column {
            id: body

            x: 16
            y: head.height + 16
            width: parent.width - 32
            spacing: 16

            AppText {
                anchors.horizontalCenter: parent.horizontalCenter
                text: "填写邀请码"
                color: Theme.dialogTitle
                font.pixelSize: 17
                font.bold: true
            }

            Rectangle {
                width: parent.width
                height: 44
                radius: 8
                color: "#F4F1EA"

                InputField {
                    id: code

                    objectName: "codeText"
                    anchors.fill: parent
                    anchors.margins: 4
                    height: 36
                    align: Text.AlignHCenter
                    color: Theme.dialogTitle
                    hintColor: Theme.dialogLink
                    hint: "请输入好友邀请码"
                    limit: 6
                    refused: "\\s"
                    plain: true
                    onEdited: {
                        const kept = dialog.logic.clean(text);
                        if (kept !== text)
                            text = kept;
                    }
                }
            }

            GoldButton {
                objectName: "bind"
                width: parent.width
                text: "确定"
                enabled: code.text.length === 6
                onTapped: dialog.logic.bind(code.text)
            }
        }
    }

    IconButton {
        objectName: "closeCode"
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.bottom: parent.bottom
        width: 32
        height: 32
        name: "mission_lobby/mission_content_closed"
        onTapped: dialog.logic.close()
    }
}
