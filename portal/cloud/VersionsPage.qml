import QtQuick
import portal

PagedPage {
    id: page

    title: "以下游戏版本支持云挂机"
    emptyText: "暂无内容"
    list.anchors.topMargin: 92
    list.pullDown: false

    SkinImage {
        x: 16
        y: 10
        width: 14
        height: 14
        name: "play_games/icon_cloud_game_supports_version_top_view_hint"
    }

    AppText {
        x: 36
        y: 9
        text: "列表实时更新，请以最新数据为准"
        color: Theme.hint
        font.pixelSize: 12
    }

    Rectangle {
        x: 12
        y: 36
        width: parent.width - 24
        height: 44
        radius: 22
        color: Theme.card

        SkinImage {
            x: 14
            anchors.verticalCenter: parent.verticalCenter
            width: 18
            height: 18
            name: "play_games/icon_cloud_game_supports_version_search"
        }

        InputField {
            objectName: "search"
            x: 40
            width: parent.width - 56
            height: parent.height
            hint: "请输入版本名称或标签"
            limit: 10
            clears: true
            font.pixelSize: 14
            onEdited: page.logic.type(text)
            onAccepted: page.logic.search()
        }
    }

    delegate: Rectangle {
        id: row

        required property var model

        width: ListView.view.width
        height: 84
        color: Theme.card

        NetImage {
            x: 14
            anchors.verticalCenter: parent.verticalCenter
            width: 96
            height: 54
            radius: 4
            url: App.resized(row.model.screenshot, 112)
        }

        Column {
            x: 122
            anchors.verticalCenter: parent.verticalCenter
            width: parent.width - x - 14
            spacing: 8

            AppText {
                width: parent.width
                text: row.model.versionName
                color: Theme.title
                font.bold: true
                elide: Text.ElideRight
            }

            AppText {
                width: parent.width
                text: page.logic.joined(row.model.labelName)
                color: Theme.hint
                font.pixelSize: 12
                elide: Text.ElideRight
            }
        }

        Rectangle {
            anchors.bottom: parent.bottom
            width: parent.width
            height: 1
            color: Theme.divider
        }
    }
}
