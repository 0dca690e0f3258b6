import QtQuick
import portal

FormPage {
    id: page

    title: "我要反馈"
    lastField: contact
    trailing: QuestionIcon {
        onTapped: page.logic.openChat()
    }

    FormCard {
        Item {
            width: parent.width
            height: 48

            AvatarImageView {
                width: 48
                height: 48
                url: User.headImg
            }

            Column {
                x: 60
                anchors.verticalCenter: parent.verticalCenter
                spacing: 6

                AppText {
                    text: User.nickName
                    font.bold: true
                }

                AppText {
                    text: "账号：" + page.logic.account
                    color: Theme.hint
                    font.pixelSize: 12
                }
            }
        }
    }

    FormCard {
        title: "问题和意见"
        count: detail.length + "/500"

        TextArea {
            id: detail

            objectName: "detail"
            width: parent.width
            height: 180
            hint: page.logic.hint
            limit: 500
            onFull: page.logic.tellFull()
        }
    }

    FormCard {
        title: "图片"
        needed: false
        count: page.logic.pictures.thumbnails.length + "/3"
        caption: "提供问题相关图片，可以更快定位问题～"

        PictureTiles {
            objectName: "pictures"
            width: parent.width
            row: page.logic.pictures
        }
    }

    FormCard {
        title: "联系方式"
        needed: false

        InputField {
            id: contact

            objectName: "contactText"
            width: parent.width
            height: 40
            hint: "留下联系方式，更可能解决问题～"
            limit: 11
            font.pixelSize: 14
        }
    }

    GoldButton {
        objectName: "submit"
        x: 16
        width: parent.width - 32
        height: 48
        text: "提交"
        onTapped: page.logic.hand(detail.text, contact.text)
    }
}
