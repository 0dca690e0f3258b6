import QtQuick
import portal

FormPage {
    id: page

    readonly property var user: logic.user

    title: "账号申诉"
    bar.backIcon: "close"
    lastField: remark

    FormCard {
        Item {
            width: parent.width
            height: 48

            NetImage {
                width: 48
                height: 48
                radius: 8
                placeholder: "head"
                error: "head"
                url: page.user.headImg
            }

            Column {
                x: 60
                anchors.verticalCenter: parent.verticalCenter
                spacing: 6

                AppText {
                    text: page.user.nickName
                    font.bold: true
                }

                AppText {
                    objectName: "account"
                    text: "账号：" + page.user.userName
                    color: Theme.hint
                    font.pixelSize: 12
                }
            }
        }
    }

    FormCard {
        title: "申诉项目"
        caption: "请选择申诉项目：仅安全设置全部为空时，支持重置密码。"

        Flow {
            width: parent.width
            spacing: 12

            Repeater {
                model: page.logic.options

                Rectangle {
                    id: option

                    required property int index
                    required property var modelData
                    readonly property bool on: modelData.chosen && modelData.allowed

                    width: (parent.width - 24) / 3
                    height: width / 3
                    radius: 4
                    color: on ? "#1AFCA000" : Theme.sunken
                    border.width: 1
                    border.color: on ? "#FCA000" : "transparent"

                    AppText {
                        anchors.centerIn: parent
                        text: option.modelData.label
                        color: !option.modelData.allowed ? Theme.hint : option.on ? Theme.link : Theme.text
                        font.pixelSize: 13
                        font.bold: option.on
                    }

                    TapArea {
                        objectName: "option" + option.index
                        throttle: 200
                        once: true
                        onTapped: page.logic.toggleOption(option.index)
                    }
                }
            }
        }
    }

    FormCard {
        title: "实名信息"
        caption: "请填写真实有效的身份信息，以及可以联系到你的手机号。"

        Column {
            x: -16
            width: parent.width + 32

            LabeledInputRow {
                id: name

                objectName: "name"
                label: "实名姓名"
                hint: "请输入实名姓名"
                limit: 20
                field.refused: "[^a-zA-Z\\u4e00-\\u9fa5]"
            }

            LabeledInputRow {
                id: card

                objectName: "card"
                label: "身份证号"
                hint: "请输入身份证号"
                limit: 18
                field.refused: "\\s"
                field.plain: true
            }

            LabeledInputRow {
                id: phone

                objectName: "phone"
                label: "联系方式"
                hint: "请输入手机号码"
                digits: true
                limit: 11
                showDivider: false
            }
        }
    }

    FormCard {
        title: "手持证件照"
        count: page.logic.idPhoto.thumbnails.length + "/1"
        caption: "请提交符合以下要求的手持证件照片：\n1. 脸部完整清晰无遮挡；\n2. 身份证信息完整显示，无遮挡；\n3. 申诉说明应书写清晰，无遮挡；\n4. 申诉说明内容：仅限岑霁客服申诉使用，附上日期和签名。"

        Row {
            spacing: 12

            PictureBox {
                width: 82
                height: 82
                radius: 4
                name: "ic_account_appeal_example"

                Rectangle {
                    anchors.fill: parent
                    radius: 4
                    color: "#80000000"
                }

                AppText {
                    anchors.centerIn: parent
                    horizontalAlignment: Text.AlignHCenter
                    text: "点击查看\n拍照示例"
                    color: "#FFFFFF"
                    font.pixelSize: 12
                    font.bold: true
                }

                TapArea {
                    objectName: "example"
                    onTapped: page.logic.showExample()
                }
            }

            PictureTiles {
                objectName: "idPhoto"
                width: 82
                row: page.logic.idPhoto
            }
        }
    }

    FormCard {
        visible: page.user.hasRecharge
        title: "充值截图"
        count: page.logic.recharges.thumbnails.length + "/3"
        caption: "请提供当前账号最近游戏充值的订单截图。"

        PictureTiles {
            objectName: "recharges"
            width: parent.width
            row: page.logic.recharges
        }
    }

    FormCard {
        title: "备注"
        needed: false

        InputField {
            id: remark

            objectName: "remarkText"
            width: parent.width
            height: 40
            hint: "请输入备注信息（选填）"
            limit: 50
            font.pixelSize: 14
        }
    }

    GoldButton {
        objectName: "submit"
        x: 16
        width: parent.width - 32
        height: 46
        text: "提交"
        enabled: page.logic.complete && name.text !== "" && card.text !== "" && phone.text !== ""
        onTapped: page.logic.hand(name.text, card.text, phone.text, remark.text)
    }
}
