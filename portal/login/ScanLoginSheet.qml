import QtQuick
import portal

Rectangle {
    id: sheet

    required property var logic
    readonly property bool pending: logic.confirmStatus === 0

    implicitWidth: parent ? parent.width : 0
    implicitHeight: parent ? parent.height - 40 : 0
    radius: 8
    color: Theme.loginPage

    IconButton {
        objectName: "icon"
        x: 16
        y: 20
        width: 28
        height: 28
        name: "login/back"
        onTapped: sheet.logic.cancel()
    }

    AppText {
        anchors.horizontalCenter: parent.horizontalCenter
        y: 22
        text: "扫码登录"
        color: Theme.loginTitle
        font.pixelSize: 18
    }

    Column {
        anchors.horizontalCenter: parent.horizontalCenter
        y: sheet.height * 0.2
        spacing: 16

        SkinImage {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 180
            height: 140
            name: "qrcodo_pc"
        }

        AppText {
            objectName: "state"
            anchors.horizontalCenter: parent.horizontalCenter
            text: ["岑霁登录确认", "二维码已失效", "登录失败"][sheet.logic.confirmStatus]
            color: Theme.loginTitle
            font.pixelSize: 20
        }

        AppText {
            anchors.horizontalCenter: parent.horizontalCenter
            text: sheet.pending ? "" : "请返回重新扫码"
            color: Theme.loginHint
        }
    }

    Column {
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 60
        spacing: 12

        IconButton {
            objectName: "confirm"
            width: Math.min(318, sheet.width - 32)
            height: 46
            name: sheet.pending ? "qrcode_confirm_login" : "rescan"
            throttle: 500
            onTapped: sheet.logic.confirm()
        }

        TextButton {
            objectName: "cancel"
            anchors.horizontalCenter: parent.horizontalCenter
            text: "取消登录"
            color: Theme.loginText
            font.pixelSize: 16
            onTapped: sheet.logic.cancel()
        }
    }
}
