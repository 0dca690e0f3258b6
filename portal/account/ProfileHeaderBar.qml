// The title bar of pages about the user: picture, nickname, and the way to the profile.
import QtQuick
import portal

TitleBar {
    id: bar

    actionHeight: 32
    trailing: Item {
        width: bar.width - 72
        height: 32

        NetImage {
            id: face

            width: 32
            height: 32
            radius: 16
            placeholder: "head"
            error: "head"
            url: User.headImg
        }

        AppText {
            anchors.left: face.right
            anchors.leftMargin: 10
            anchors.right: edit.left
            anchors.rightMargin: 10
            anchors.verticalCenter: parent.verticalCenter
            text: User.nickName
            font.pixelSize: 16
            elide: Text.ElideRight
        }

        GoldButton {
            id: edit

            objectName: "editProfile"
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            width: 80
            height: 28
            text: "编辑资料"
            fontSize: 13
            onTapped: bar.logic.open("/personal_data_screen")
        }
    }
}
