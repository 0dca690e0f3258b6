import QtQuick
import portal

Item {
    id: header

    required property var logic

    implicitHeight: 90

    AvatarImageView {
        id: face

        width: 90
        height: 90
        inset: 16
        frame: "30"
        url: User.headImg
    }

    Column {
        anchors.left: face.right
        anchors.right: parent.right
        anchors.rightMargin: 16
        anchors.verticalCenter: parent.verticalCenter
        spacing: 7

        AppText {
            objectName: "user"
            width: parent.width
            text: User.nickName || "点我登录/注册"
            color: Theme.title
            font.pixelSize: 20
            elide: Text.ElideRight
        }

        AppText {
            objectName: "account"
            visible: User.nickName !== ""
            width: parent.width
            text: header.logic.account
            color: Theme.textSoft
            font.pixelSize: 12
            elide: Text.ElideRight
        }

        AppText {
            objectName: "risk"
            visible: User.nickName !== "" && header.logic.risky
            text: App.styled([["(有风险)", Theme.warning.toString()], ["前往安全绑定>>", Theme.textSoft.toString()]])
            textFormat: Text.StyledText
            font.pixelSize: 13
        }

        Row {
            visible: User.nickName !== "" && !header.logic.risky
            spacing: 4

            Repeater {
                model: header.logic.medals

                SkinImage {
                    required property string modelData

                    width: 16
                    height: 16
                    name: modelData
                }
            }
        }
    }

    TapArea {
        objectName: "profile"
        onTapped: header.logic.open("/personal_data_screen")
    }
}
