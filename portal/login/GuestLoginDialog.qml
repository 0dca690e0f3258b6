// Made-up credentials to enter with. The album keeps a picture of all of it.
import QtQuick
import portal

Item {
    id: dialog

    required property var logic

    implicitWidth: parent ? App.dialogWidth(parent.width, parent.height) : 272
    implicitHeight: all.height

    Column {
        id: all

        width: parent.width

        SkinImage {
            visible: name !== ""
            anchors.horizontalCenter: parent.horizontalCenter
            width: 80
            height: 80
            name: dialog.logic.appIcon
        }

        Item {
            visible: dialog.logic.hasGap
            width: 1
            height: 40
        }

        Rectangle {
            width: parent.width
            height: card.height + 20
            radius: 12
            color: Theme.dialog
            clip: true

            Column {
                id: card

                width: parent.width
                spacing: 14

                SkinImage {
                    width: parent.width
                    height: width * 162 / 640
                    name: "random_account_top"
                }

                AppText {
                    anchors.horizontalCenter: parent.horizontalCenter
                    text: "游客登录"
                    color: Theme.dialogTitle
                    font.pixelSize: 17
                    font.bold: true
                }

                Rectangle {
                    x: 18
                    width: parent.width - 36
                    height: lines.height + 24
                    radius: 8
                    color: "#F0F0F0"

                    Column {
                        id: lines

                        x: 16
                        y: 12
                        spacing: 8

                        AppText {
                            objectName: "name"
                            text: "账号：" + dialog.logic.account
                            color: Theme.dialogTitle
                            font.pixelSize: 16
                        }

                        AppText {
                            objectName: "secret"
                            text: "密码：" + dialog.logic.password
                            color: Theme.dialogTitle
                            font.pixelSize: 16
                        }
                    }
                }

                AppText {
                    x: 18
                    width: parent.width - 36
                    text: "该账号截图将自动保存在您的相册中;\n为保证账号安全，建议尽快绑定手机号"
                    color: Theme.dialogGold
                    font.pixelSize: 12
                    lines: 1.5
                    horizontalAlignment: Text.AlignHCenter
                    wrapMode: Text.Wrap
                }

                GoldButton {
                    objectName: "enter"
                    x: 18
                    width: parent.width - 36
                    text: "进入游戏"
                    colors: ["#F8CD3D", "#FFAE3F"]
                    onTapped: dialog.logic.enter(all)
                }

                TextButton {
                    objectName: "renew"
                    anchors.horizontalCenter: parent.horizontalCenter
                    text: "切换账密"
                    color: Theme.dialogLink
                    throttle: 2000
                    onTapped: dialog.logic.renew()
                }
            }
        }
    }

    IconButton {
        objectName: "close"
        anchors.right: parent.right
        anchors.rightMargin: 12
        y: all.height - card.height - 8
        width: 24
        height: 24
        name: "ad_close"
        onTapped: dialog.logic.close()
    }
}
