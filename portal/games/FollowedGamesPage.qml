import QtQuick
import portal

Page {
    id: page

    readonly property bool failed: logic.status === PageLogic.Error

    title: "我的关注" + (loading || failed ? "" : "(" + logic.total + ")")
    bar.showBack: !logic.editing
    loading: logic.status === PageLogic.Loading
    trailing: TextButton {
        objectName: "manage"
        visible: page.logic.rows.count > 0
        text: page.logic.editing ? "退出管理" : "管理"
        once: true
        onTapped: page.logic.toggleEditing()
    }

    RefreshList {
        id: list

        anchors.fill: parent
        anchors.bottomMargin: page.logic.editing ? 70 : 0
        visible: view.count > 0
        logic: page.logic
        endText: "没有更多啦~"
        spacing: 8

        delegate: Rectangle {
            id: row

            required property int index
            required property var model
            readonly property var game: model.game
            readonly property var pictures: page.logic.plain ? [] : game.picUrls.slice(0, 3)
            readonly property var tags: page.logic.plain ? [] : page.logic.fittingTags(game.templateNames, width)

            x: 12
            width: list.width - 24
            height: texts.height + 24
            radius: 8
            color: Theme.card

            SkinImage {
                id: tick

                x: 14
                anchors.verticalCenter: parent.verticalCenter
                visible: page.logic.editing
                width: 16
                height: 16
                name: row.model.selected ? "user_delete_manage_check" : "user_delete_manage_uncheck"
            }

            TapArea {
                objectName: "followed" + row.index
                throttle: 500
                onTapped: page.logic.toggleSelected(row.index)
            }

            Column {
                id: texts

                x: page.logic.editing ? 44 : 14
                y: 12
                width: parent.width - x - 14
                spacing: 8

                AppText {
                    width: parent.width - 80
                    text: row.game.groupName
                    color: Theme.title
                    font.pixelSize: 16
                    elide: Text.ElideRight
                }

                Row {
                    visible: row.tags.length > 0
                    spacing: 5

                    Repeater {
                        model: row.tags

                        LabelChip {
                            required property string modelData

                            height: 18
                            radius: 3
                            inset: 5
                            fontSize: 11
                            text: modelData
                            textColor: Theme.textSoft
                        }
                    }
                }

                Row {
                    visible: row.pictures.length > 0
                    spacing: 9

                    Repeater {
                        model: row.pictures

                        NetImage {
                            required property string modelData

                            width: (texts.width - 18) / 3
                            height: 61
                            radius: 4
                            url: modelData
                        }
                    }
                }

                AppText {
                    readonly property bool hasPlayed: row.game.lastEntryTime !== ""

                    text: App.styled([[hasPlayed ? "上次游戏时间：" : "关注时间：", Theme.hint.toString(), false], [hasPlayed ? row.game.lastEntryTime : row.game.gmtModify, Theme.textSoft.toString(), false]])
                    textFormat: Text.StyledText
                    font.pixelSize: 12
                }
            }

            GoldButton {
                objectName: "enter" + row.index
                visible: !page.logic.editing
                anchors.right: parent.right
                anchors.rightMargin: 14
                y: 12
                width: 69
                height: 30
                fontSize: 13
                text: "选服"
                onTapped: page.logic.enter(row.index)
            }
        }
    }

    EmptyView {
        objectName: "nothingFollowed"
        anchors.horizontalCenter: parent.horizontalCenter
        y: 120
        visible: !list.visible && !page.loading
        text: page.failed ? "加载失败，请检查网络是否正常~" : "没有查到关注的游戏，快去关注喜欢的游戏吧~"
        action: page.failed ? "重新加载" : "立即前往"
        onTapped: page.failed ? page.logic.reload() : page.logic.close(true)
    }

    ManageBar {
        anchors.bottom: parent.bottom
        width: parent.width
        visible: page.logic.editing
        logic: page.logic
    }
}
