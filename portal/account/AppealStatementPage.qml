import QtQuick
import portal

Page {
    id: page

    title: logic.asksAccount ? "账号申诉" : ""
    bar.backIcon: "close"
    bar.showDivider: logic.asksAccount
    loading: logic.busy

    Loader {
        anchors.fill: parent
        sourceComponent: page.logic.asksAccount ? account : statement
    }

    Component {
        id: statement

        Flickable {
            contentHeight: rows.height + 32
            boundsBehavior: Flickable.StopAtBounds

            Column {
                id: rows

                x: 16
                width: parent.width - 32
                topPadding: 16
                spacing: 16

                SkinImage {
                    anchors.horizontalCenter: parent.horizontalCenter
                    width: 58
                    height: 58
                    name: "ic_account_appeal_statement"
                }

                AppText {
                    anchors.horizontalCenter: parent.horizontalCenter
                    text: "申诉说明"
                    color: Theme.title
                    font.pixelSize: 20
                    font.weight: Font.Medium
                }

                Line {}

                Repeater {
                    model: ["请确保你的账号已完成实名认证，未实名账号无法进行账号申诉", "申诉处理时间通常为1-3个工作日", "提交申诉后，请保持通讯畅通，以便工作人员联系你核实信息", "申诉成功后，你的绑定信息将被清空，请尽快重新设置密码并绑定手机、邮箱，同时设置密保", "每个账号每30天内只能成功申诉1次"]

                    Row {
                        required property string modelData

                        spacing: 8

                        AppText {
                            text: "·"
                            font.bold: true
                        }

                        AppText {
                            width: rows.width - 20
                            text: parent.modelData
                            lines: 1.5
                            wrapMode: Text.Wrap
                        }
                    }
                }

                Row {
                    spacing: 8

                    Rectangle {
                        width: 18
                        height: 18
                        radius: 4
                        color: page.logic.agreed ? "#FCA000" : "transparent"
                        border.width: page.logic.agreed ? 0 : 1
                        border.color: Theme.hint

                        SkinImage {
                            anchors.centerIn: parent
                            visible: page.logic.agreed
                            width: 12
                            height: 9
                            name: "tick"
                        }

                        TapArea {
                            objectName: "agree"
                            anchors.margins: -8
                            once: true
                            onTapped: page.logic.toggleAgreed()
                        }
                    }

                    AppText {
                        text: "我已详细阅读并同意"
                        font.pixelSize: 13
                    }

                    AppText {
                        text: "《服务协议》"
                        color: Theme.link
                        font.pixelSize: 13

                        TapArea {
                            anchors.margins: -8
                            objectName: "agreement"
                            onTapped: page.logic.openAgreement()
                        }
                    }
                }

                GoldButton {
                    objectName: "start"
                    width: parent.width
                    height: 46
                    text: page.logic.buttonText
                    enabled: page.logic.mayStart
                    onTapped: page.logic.start("")
                }
            }
        }
    }

    Component {
        id: account

        Column {
            topPadding: 16
            spacing: 16

            AppText {
                x: 16
                text: "你还没有登录账号，请填写你需要申诉的账号。"
                color: Theme.hint
            }

            LabeledInputRow {
                id: name

                objectName: "account"
                label: "申诉账号"
                hint: "请输入需要申诉的账号"
                field.refused: "\\s"
                field.plain: true
                Component.onCompleted: field.forceActiveFocus()
            }

            GoldButton {
                objectName: "start"
                x: 16
                width: parent.width - 32
                height: 46
                text: page.logic.buttonText
                enabled: name.text !== ""
                onTapped: page.logic.start(name.text)
            }
        }
    }

    component Line: Rectangle {
        width: parent.width
        height: 1
        color: Theme.divider
    }
}
