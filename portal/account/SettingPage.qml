import QtQuick
import portal

Page {
    id: page

    property bool qrEnlarged: false

    title: "设置"

    Flickable {
        anchors.fill: parent
        contentHeight: rows.height + 32
        boundsBehavior: Flickable.StopAtBounds

        Column {
            id: rows

            width: parent.width

            SettingRow {
                objectName: "profile"
                title: "个人资料"
                icon: "icons/person"
                value: page.logic.profileRisk ? "未设置" : ""
                risky: page.logic.profileRisk
                showArrow: true
                onTapped: page.logic.open("/personal_data_screen")
            }

            Gap {}

            SettingRow {
                objectName: "theme"
                visible: page.logic.switchesTheme
                title: "切换模式"
                icon: "icons/change_theme_mode_icon"
                value: page.logic.themeText
                onTapped: page.logic.toggleTheme()
            }

            Gap {
                visible: page.logic.switchesTheme
            }

            SettingRow {
                objectName: "cache"
                title: "清理缓存"
                icon: "icons/clear_cache"
                value: page.logic.cacheText
                onTapped: page.logic.clearCache()
            }

            Gap {}

            SettingRow {
                visible: page.logic.playerGroup !== ""
                title: "官方玩家交流群"
                icon: "icons/qq"
                value: "QQ群号：" + page.logic.playerGroup
                showArrow: true
                onTapped: page.logic.joinPlayerGroup()
            }

            Gap {
                visible: page.logic.playerGroup !== ""
            }

            SettingRow {
                objectName: "permissions"
                title: "权限设置"
                icon: "icons/permission"
                showArrow: true
                showDivider: true
                onTapped: page.logic.open("/permission_setting_screen")
            }

            SettingRow {
                objectName: "version"
                title: "版本更新"
                icon: "icons/version_update"
                value: page.logic.versionText
                risky: page.logic.hasNewVersion
                showDivider: true
                onTapped: page.logic.checkVersion()
            }

            SettingRow {
                objectName: "about"
                title: "关于我们"
                icon: "icons/about_us"
                showArrow: true
                onTapped: page.logic.open("/about_screen")
            }

            Repeater {
                model: User.loggedIn ? ["切换账号", "退出登录"] : []

                Item {
                    id: button

                    required property string modelData
                    required property int index

                    width: rows.width
                    height: 62

                    Rectangle {
                        y: 10
                        width: parent.width
                        height: 52
                        color: Theme.card

                        TextButton {
                            objectName: button.index === 0 ? "switch" : "logout"
                            anchors.fill: parent
                            text: button.modelData
                            font.pixelSize: 16
                            onTapped: {
                                if (button.index === 0)
                                    page.logic.open("/replace_account_screen");
                                else
                                    page.logic.askLogout();
                            }
                        }
                    }
                }
            }

            Column {
                visible: page.logic.hasOfficialAccount
                width: parent.width
                topPadding: 28
                spacing: 12

                AppText {
                    anchors.horizontalCenter: parent.horizontalCenter
                    text: "更多游戏资讯请关注微信公众号"
                    color: Theme.hint
                }

                SkinImage {
                    anchors.horizontalCenter: parent.horizontalCenter
                    width: 140
                    height: 28
                    name: "kwz_multi_wechat_name"
                }

                IconButton {
                    objectName: "code"
                    anchors.horizontalCenter: parent.horizontalCenter
                    width: parent.width * 232 / 376
                    height: width
                    name: "kwz_multi_or_code"
                    onTapped: page.qrEnlarged = true
                }
            }
        }
    }

    Rectangle {
        parent: page
        anchors.fill: parent
        visible: page.qrEnlarged
        z: 2
        color: Theme.page

        TapArea {
            objectName: "shrink"
            onTapped: page.qrEnlarged = false
        }

        SkinImage {
            anchors.centerIn: parent
            width: parent.width
            height: width
            name: "kwz_multi_or_code"
        }

        IconButton {
            objectName: "save"
            anchors.right: parent.right
            anchors.bottom: parent.bottom
            anchors.margins: 32
            width: 44
            height: 44
            name: "save_image"
            onTapped: page.logic.saveOfficialCode()
        }
    }

    component Gap: Item {
        width: 1
        height: 10
    }
}
