import QtQuick
import portal

Rectangle {
    id: page

    required property var logic

    color: Theme.page

    Flickable {
        anchors.fill: parent
        contentHeight: content.height + 24
        boundsBehavior: Flickable.StopAtBounds

        Column {
            id: content

            width: parent.width

            Item {
                width: parent.width
                height: 168

                NetImage {
                    id: face

                    x: 20
                    y: 72
                    width: 64
                    height: 64
                    radius: 32
                    placeholder: "head"
                    error: "head"
                    url: User.headImg
                }

                Column {
                    anchors.left: face.right
                    anchors.leftMargin: 16
                    anchors.right: parent.right
                    anchors.rightMargin: 20
                    anchors.verticalCenter: face.verticalCenter
                    spacing: 6

                    AppText {
                        objectName: "user"
                        width: parent.width
                        text: User.loggedIn ? User.nickName : "点击登录"
                        color: Theme.title
                        font.pixelSize: 20
                        font.bold: true
                        elide: Text.ElideRight
                    }

                    AppText {
                        width: parent.width
                        text: User.loggedIn ? "今晚也去灯河边坐坐" : "登录后能使用更多服务内容"
                        color: Theme.hint
                        font.pixelSize: 12
                        elide: Text.ElideRight
                    }
                }

                TapArea {
                    objectName: "enter"
                    onTapped: page.logic.openUser()
                }
            }

            Rectangle {
                x: 12
                width: parent.width - 24
                height: rows.height + 16
                radius: 12
                color: Theme.card

                Column {
                    id: rows

                    y: 8
                    width: parent.width

                    Repeater {
                        model: [
                            ["切换账号", "icons/person", "/replace_account_screen"],
                            ["我的评价", "version_comment_icon", "/user_comment_list_screen"],
                            ["扫码登录电脑端", "icons/scan", "/scan_tip_screen"],
                            ["联系客服", "icons/qq", "/contact_screen"],
                            ["关于我们", "icons/about_us", "/about_screen"],
                            ["设置", "icons/permission", "/setting_screen"],
                        ]

                        SettingRow {
                            required property int index
                            required property var modelData

                            objectName: modelData[2]
                            title: modelData[0]
                            icon: modelData[1]
                            showArrow: true
                            showDivider: index < 5
                            onTapped: page.logic.open(modelData[2])
                        }
                    }
                }
            }
        }
    }
}
