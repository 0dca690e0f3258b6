import QtQuick
import portal

Page {
    id: page

    title: "切换账号"
    bar.showBack: !logic.managing
    bar.ownBack: true
    bar.onBackTapped: {
        if (!logic.managing)
            logic.leave();
    }
    trailing: TextButton {
        objectName: "manage"
        text: page.logic.managing ? "退出管理" : "管理"
        color: Theme.textSoft
        inset: 4
        once: true
        onTapped: page.logic.setManaging(!page.logic.managing)
    }

    ListView {
        id: list

        anchors.fill: parent
        anchors.bottomMargin: page.logic.managing ? 64 : 0
        model: page.logic.accounts
        boundsBehavior: Flickable.StopAtBounds
        delegate: Item {
            id: row

            required property var model
            required property int index

            objectName: "account" + index
            width: list.width
            height: 72

            Rectangle {
                anchors.fill: parent
                color: Theme.card
            }

            SkinImage {
                id: tick

                visible: page.logic.managing
                x: 16
                anchors.verticalCenter: parent.verticalCenter
                width: visible ? 20 : 0
                height: 20
                name: row.model.selected ? "user_delete_manage_check" : "user_delete_manage_uncheck"
            }

            NetImage {
                id: face

                anchors.left: tick.right
                anchors.leftMargin: page.logic.managing ? 12 : 0
                anchors.verticalCenter: parent.verticalCenter
                width: 44
                height: 44
                radius: 22
                placeholder: "head"
                error: "head"
                url: row.model.headImg
            }

            Column {
                anchors.left: face.right
                anchors.leftMargin: 12
                anchors.right: mark.left
                anchors.rightMargin: 8
                anchors.verticalCenter: parent.verticalCenter
                spacing: 4

                AppText {
                    width: parent.width
                    text: row.model.nickName
                    font.pixelSize: 16
                    elide: Text.ElideRight
                }

                AppText {
                    width: parent.width
                    text: row.model.userName
                    color: Theme.hint
                    font.pixelSize: 13
                    elide: Text.ElideRight
                }
            }

            SkinImage {
                id: mark

                objectName: "current" + row.index
                visible: !page.logic.managing && row.model.current
                anchors.right: parent.right
                anchors.rightMargin: 16
                anchors.verticalCenter: parent.verticalCenter
                width: 24
                height: 24
                name: "current_account"
            }

            Rectangle {
                visible: !page.logic.managing || row.index < list.count - 1
                anchors.bottom: parent.bottom
                x: 16
                width: parent.width - 32
                height: 1
                color: Theme.divider
            }

            TapArea {
                once: true
                onTapped: page.logic.tap(row.index)
            }
        }
        footer: Column {
            visible: !page.logic.managing
            width: list.width

            Item {
                width: parent.width
                height: 64

                Rectangle {
                    anchors.fill: parent
                    color: Theme.card
                }

                SkinImage {
                    x: 16
                    anchors.verticalCenter: parent.verticalCenter
                    width: 44
                    height: 44
                    name: "add_account"
                }

                AppText {
                    x: 72
                    anchors.verticalCenter: parent.verticalCenter
                    text: "添加或注册账号"
                    color: Theme.dark ? "#6FA8F5" : "#2B6CC4"
                    font.pixelSize: 16
                }

                TapArea {
                    objectName: "add"
                    onTapped: page.logic.addAccount()
                }
            }

            Item {
                width: 1
                height: 12
            }

            Rectangle {
                width: parent.width
                height: 52
                color: Theme.card

                TextButton {
                    objectName: "logout"
                    anchors.fill: parent
                    text: "退出登录"
                    font.pixelSize: 16
                    onTapped: page.logic.askLogout()
                }
            }
        }
    }

    Rectangle {
        visible: page.logic.managing
        anchors.bottom: parent.bottom
        width: parent.width
        height: 64
        color: Theme.bottomBar

        TextButton {
            objectName: "all"
            x: 8
            anchors.verticalCenter: parent.verticalCenter
            text: page.logic.selectedCount === list.count ? "取消全选" : "全选"
            font.pixelSize: 16
            once: true
            onTapped: page.logic.toggleSelectAll()
        }

        GoldButton {
            objectName: "delete"
            anchors.right: parent.right
            anchors.rightMargin: 16
            anchors.verticalCenter: parent.verticalCenter
            width: 120
            height: 40
            text: "删除(" + page.logic.selectedCount + ")"
            colors: ["#E5402E", "#E5402E"]
            textColor: "#FFFFFF"
            onTapped: page.logic.deleteSelected()
        }
    }
}
