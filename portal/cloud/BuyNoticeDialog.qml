// "Really so many?", with a device for each.
import QtQuick
import portal

Rectangle {
    id: dialog

    required property var logic
    property bool silent: false // from now on

    width: (parent ? parent.width : 390) * 0.8
    height: rows.height
    radius: 8
    color: Theme.dialog

    Column {
        id: rows

        width: parent.width
        topPadding: 18

        AppText {
            width: parent.width
            horizontalAlignment: Text.AlignHCenter
            text: "购买提示"
            color: Theme.dialogTitle
            font.pixelSize: 16
            font.bold: true
        }

        AppText {
            objectName: "message"
            width: parent.width
            topPadding: 12
            bottomPadding: 20
            horizontalAlignment: Text.AlignHCenter
            text: "确认购买" + dialog.logic.count + "台【" + dialog.logic.days + "天 云设备】吗？"
            color: Theme.dialogText
        }

        Flow {
            id: devices

            readonly property int across: Math.min(dialog.logic.count, Math.floor((parent.width - 32 + 12) / 82))

            anchors.horizontalCenter: parent.horizontalCenter
            width: across * 82 - 12
            spacing: 12

            Repeater {
                model: dialog.logic.count

                Rectangle {
                    width: 70
                    height: 70
                    radius: 8
                    color: "#F6F6F6"
                    border.width: 1
                    border.color: "#DBDBDB"

                    SkinImage {
                        anchors.horizontalCenter: parent.horizontalCenter
                        y: 10
                        width: 32
                        height: 32
                        name: "play_games/icon_play_games_purchase_tips"
                    }

                    AppText {
                        anchors.horizontalCenter: parent.horizontalCenter
                        y: 48
                        text: "时长:" + dialog.logic.days + "天"
                        color: Theme.dialogText
                        font.pixelSize: 12
                        font.bold: true
                    }
                }
            }
        }

        Item {
            width: parent.width
            height: 54

            Row {
                anchors.centerIn: parent
                spacing: 4

                SkinImage {
                    anchors.verticalCenter: parent.verticalCenter
                    width: 14
                    height: 14
                    name: dialog.silent ? "checkbox_selected" : "icon_collect_game_tips_dialog_checkbox"
                }

                AppText {
                    text: "不再提醒"
                    color: "#777777"
                    font.pixelSize: 12
                }
            }

            TapArea {
                objectName: "silent"
                onTapped: dialog.silent = !dialog.silent
            }
        }

        Rectangle {
            width: parent.width
            height: 0.5
            color: Theme.dialogLine
        }

        Row {
            TextButton {
                objectName: "later"
                width: rows.width / 2
                height: 49
                text: "我再看看"
                color: Theme.dialogText
                onTapped: dialog.logic.answer(false, !dialog.silent)
            }

            TextButton {
                objectName: "pay"
                width: rows.width / 2
                height: 49
                text: "去支付"
                color: "#FCA000"
                onTapped: dialog.logic.answer(true, !dialog.silent)
            }
        }
    }
}
