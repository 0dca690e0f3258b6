import QtQuick
import portal

Page {
    id: page

    readonly property bool loggedIn: logic.userName !== ""

    title: "主页"
    bar.showBack: false
    bar.ownBack: true

    Column {
        x: 16
        y: 16
        width: parent.width - 32
        spacing: 16

        AppText {
            objectName: "user"
            text: page.loggedIn ? "已登录：" + page.logic.userName : "未登录"
            color: Theme.textSoft
        }

        GoldButton {
            objectName: "gallery"
            width: parent.width
            text: "共用控件"
            onTapped: page.logic.open("/gallery_screen")
        }

        GoldButton {
            objectName: "list"
            width: parent.width
            text: "全部服务器（需要登录）"
            onTapped: page.logic.open("/gallery_list_screen")
        }

        GoldButton {
            objectName: "logout"
            visible: page.loggedIn
            width: parent.width
            text: "退出登录"
            colors: [Theme.card]
            textColor: Theme.text
            borderColor: Theme.border
            onTapped: page.logic.logout()
        }
    }
}
