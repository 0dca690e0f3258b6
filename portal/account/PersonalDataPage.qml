import QtQuick
import portal

Page {
    id: page

    title: "个人资料"
    loading: logic.busy

    Flickable {
        anchors.fill: parent
        contentHeight: rows.height + 24
        boundsBehavior: Flickable.StopAtBounds

        Column {
            id: rows

            width: parent.width

            Rectangle {
                visible: page.logic.risky
                width: parent.width
                height: 30
                color: Theme.cardWarm

                AppText {
                    objectName: "risk"
                    anchors.centerIn: parent
                    text: "为了提高账号安全性，建议设置安全信息"
                    color: Theme.ticker
                    font.pixelSize: 13
                }
            }

            Heading {
                text: "资料信息"
            }

            Rows {
                entries: page.logic.profile
            }

            Heading {
                text: "安全信息"
            }

            Rows {
                entries: page.logic.security
            }

            WideButton {
                objectName: "switch"
                text: "切换账号"
                color: Theme.link
                onTapped: page.logic.switchAccount()
            }

            WideButton {
                objectName: "logout"
                text: "退出登录"
                color: Theme.hint
                onTapped: page.logic.askLogout()
            }
        }
    }

    Loader {
        parent: page
        anchors.fill: parent
        z: 2
        active: page.logic.editingAvatar
        sourceComponent: AvatarEditor {
            logic: page.logic
        }
    }

    component Heading: AppText {
        width: parent.width
        height: 40
        leftPadding: 16
        verticalAlignment: Text.AlignVCenter
        color: Theme.hint
        font.pixelSize: 13
    }

    component Rows: Column {
        property alias entries: repeater.model

        width: parent.width

        Repeater {
            id: repeater

            SettingRow {
                id: row

                required property int index
                required property var modelData

                objectName: modelData.name
                height: 48
                title: modelData.title
                value: modelData.value
                risky: modelData.risky && modelData.name !== "avatar"
                showArrow: modelData.opens
                showDivider: index < repeater.count - 1
                onTapped: page.logic.choose(modelData.name)

                Loader {
                    anchors.verticalCenter: parent.verticalCenter
                    active: row.modelData.name === "avatar"
                    visible: active
                    sourceComponent: AvatarImageView {
                        width: 36
                        height: 36
                        url: page.logic.headImg
                        marked: row.modelData.risky
                    }
                }
            }
        }
    }

    component WideButton: Item {
        id: button

        property alias text: label.text
        property alias color: label.color

        signal tapped

        width: parent.width
        height: 56

        Rectangle {
            y: 8
            width: parent.width
            height: 48
            color: Theme.card

            TextButton {
                id: label

                anchors.fill: parent
                font.pixelSize: 16
                onTapped: button.tapped()
            }
        }
    }
}
