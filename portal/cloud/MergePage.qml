import QtQuick
import portal

Page {
    id: page

    title: "合并云设备"

    SkinImage {
        x: 14
        y: 12
        width: 14
        height: 14
        name: "play_games/icon_cloud_game_supports_version_top_view_hint"
    }

    AppText {
        x: 34
        y: 10
        width: parent.width - 48
        text: "合并条件：云设备类型相同，且处于空闲状态，剩余时长不少于1天。"
        color: Theme.hint
        font.pixelSize: 12
        wrapMode: Text.Wrap
    }

    ListView {
        anchors.fill: parent
        anchors.topMargin: 52
        anchors.bottomMargin: 100
        clip: true
        spacing: 10
        model: page.logic.rows

        delegate: Item {
            id: row

            required property int index
            required property var model

            width: ListView.view.width
            height: card.height

            SkinImage {
                x: 14
                anchors.verticalCenter: parent.verticalCenter
                width: 16
                height: 16
                name: row.model.selected ? "checkbox_selected" : "checkbox"
            }

            DeviceCard {
                id: card

                x: 42
                width: parent.width - 54
                model: ({
                        "badge": row.model.badge,
                        "badgeWidth": row.model.badgeWidth,
                        "badgeHeight": row.model.badgeHeight,
                        "name": row.model.name,
                        "remaining": row.model.remaining,
                        "endsSoon": false,
                        "busy": row.model.busy,
                        "icon": row.model.icon,
                        "gameName": row.model.gameName,
                        "serverName": row.model.serverName,
                        "actions": []
                    })
                showsOnly: true
            }

            Rectangle {
                anchors.fill: parent
                visible: row.model.disabled
                color: Theme.card
                opacity: 0.7
            }

            TapArea {
                objectName: "merge" + row.index
                once: true
                onTapped: page.logic.toggle(row.index)
            }
        }
    }

    Bar {
        anchors.bottom: parent.bottom
        leave: "退出合并"
        confirm: "确定选择"
        ready: page.logic.selectedCount > 0
        onRefused: page.logic.close()
        onConfirmed: page.logic.confirmChoice()
    }

    Item { // the sheet with the targets
        id: sheet

        property real away: page.logic.choosesTarget ? 0 : 1

        parent: page
        anchors.fill: parent
        visible: away < 1
        z: 20

        Behavior on away {
            NumberAnimation {
                duration: 200
                easing.type: Easing.Bezier
                easing.bezierCurve: [0.4, 0, 0.2, 1, 1, 1]
            }
        }

        Rectangle {
            anchors.fill: parent
            color: "#80000000"
            opacity: 1 - sheet.away
        }

        MouseArea {
            anchors.fill: parent
        }

        Rectangle {
            y: parent.height - height * (1 - sheet.away)
            width: parent.width
            height: Math.max(parent.height * 0.61, Math.min(parent.height * 0.8, 318 + targets.contentHeight))
            radius: 12
            color: Theme.card

            AppText {
                anchors.horizontalCenter: parent.horizontalCenter
                y: 18
                text: "请选择目标设备"
                color: Theme.title
                font.pixelSize: 17
                font.bold: true
            }

            Rectangle {
                id: sum

                x: 16
                y: 56
                width: parent.width - 32
                height: 76
                radius: 8
                color: Theme.cardWarm

                AppText {
                    anchors.horizontalCenter: parent.horizontalCenter
                    y: 10
                    text: "合并后设备时长"
                    color: Theme.hint
                    font.pixelSize: 12
                }

                AppText {
                    objectName: "mergedTime"
                    anchors.horizontalCenter: parent.horizontalCenter
                    y: 32
                    text: page.logic.mergedTime
                    color: Theme.link
                    font.pixelSize: 24
                    font.bold: true
                }
            }

            AppText {
                id: notice

                x: 16
                anchors.top: sum.bottom
                anchors.topMargin: 10
                width: parent.width - 32
                text: "合并设备仅保留完整小时转移，汇总后不足 1 小时的剩余分钟将会失效。"
                color: Theme.hint
                font.pixelSize: 12
                wrapMode: Text.Wrap
            }

            ListView {
                id: targets

                x: 16
                anchors.top: notice.bottom
                anchors.topMargin: 10
                anchors.bottom: parent.bottom
                anchors.bottomMargin: 100
                width: parent.width - 32
                clip: true
                spacing: 8
                model: page.logic.targets

                delegate: Rectangle {
                    id: target

                    required property int index
                    required property var modelData

                    width: targets.width
                    height: 58
                    radius: 8
                    color: "transparent"
                    border.color: modelData.chosen ? Theme.loginGold : Theme.border

                    Column {
                        x: 12
                        anchors.verticalCenter: parent.verticalCenter
                        width: parent.width - 60
                        spacing: 4

                        AppText {
                            width: parent.width
                            text: target.modelData.name + "  " + target.modelData.label
                            color: Theme.title
                            elide: Text.ElideRight
                        }

                        AppText {
                            text: "剩余：" + target.modelData.remaining
                            color: Theme.hint
                            font.pixelSize: 12
                        }
                    }

                    SelectMark {
                        anchors.right: parent.right
                        anchors.rightMargin: 12
                        anchors.verticalCenter: parent.verticalCenter
                        selected: target.modelData.chosen
                    }

                    TapArea {
                        objectName: "target" + target.index
                        onTapped: page.logic.chooseTarget(target.modelData.row)
                    }
                }
            }

            Bar {
                anchors.bottom: parent.bottom
                leave: "取消"
                confirm: "确定合并"
                onRefused: page.logic.cancelTarget()
                onConfirmed: page.logic.confirmMerge()
            }
        }
    }

    component Bar: Item {
        id: bar

        property string leave
        property string confirm
        property bool ready: true

        signal refused
        signal confirmed

        width: parent ? parent.width : 0
        height: 100

        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 8

            AppText {
                text: "剩余操作时间："
                color: Theme.hint
                font.pixelSize: 12
            }

            AppText {
                objectName: "mergeTime"
                text: page.logic.timeLeft
                color: Theme.link
                font.pixelSize: 12
            }
        }

        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 36
            spacing: 12

            GoldButton {
                objectName: "leaveMerge"
                width: (bar.width - 44) / 2
                colors: ["transparent"]
                borderColor: Theme.loginGold
                textColor: Theme.link
                text: bar.leave
                onTapped: bar.refused()
            }

            GoldButton {
                objectName: "confirmMerge"
                width: (bar.width - 44) / 2
                enabled: bar.ready
                text: bar.confirm
                onTapped: bar.confirmed()
            }
        }
    }
}
