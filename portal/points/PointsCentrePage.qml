import QtQuick
import portal

Page {
    id: page

    title: "任务赚金"
    loading: logic.status === PageLogic.Loading
    trailing: IconButton {
        objectName: "explain"
        width: 16
        height: 16
        name: "bonus_points/bonus_point_profile_appbar_notice"
        onTapped: page.logic.explainPoints()
    }

    SkinImage {
        parent: page
        z: -1
        anchors.fill: parent
        fit: "cover"
        name: "bonus_points/profile_bg"
    }

    LoadFailed {
        anchors.horizontalCenter: parent.horizontalCenter
        y: 120
        logic: page.logic
    }

    Flickable {
        anchors.fill: parent
        visible: page.logic.status === PageLogic.Success
        contentHeight: rows.height + 40
        boundsBehavior: Flickable.StopAtBounds

        Column {
            id: rows

            x: 16
            y: 20
            width: parent.width - 32
            spacing: 16

            Item {
                width: parent.width
                height: 38

                Rectangle {
                    x: 18
                    anchors.verticalCenter: parent.verticalCenter
                    width: number.width + 52
                    height: 30
                    radius: 15
                    color: "#59000000"

                    AppText {
                        id: number

                        property real shown: page.logic.balance.points

                        objectName: "balance"
                        x: 28
                        anchors.verticalCenter: parent.verticalCenter
                        text: Math.round(shown)
                        color: "#FFFFFF"
                        font.pixelSize: 20
                        font.bold: true

                        Behavior on shown {
                            NumberAnimation {
                                duration: 300
                                easing.type: Easing.InOutQuad
                            }
                        }
                    }

                    Arrow {}
                }

                SkinImage {
                    width: 38
                    height: 38
                    name: "bonus_points/ic_points_detail"
                }

                TapArea {
                    objectName: "history"
                    anchors.fill: undefined
                    width: parent.width / 2
                    height: parent.height
                    onTapped: page.logic.open("/integral_detail_screen")
                }

                Rectangle {
                    anchors.right: parent.right
                    anchors.rightMargin: -16
                    anchors.verticalCenter: parent.verticalCenter
                    width: 136
                    height: 30
                    radius: 15
                    color: "#59000000"

                    SkinImage {
                        x: 12
                        anchors.verticalCenter: parent.verticalCenter
                        width: 14
                        height: 14
                        name: "bonus_points/ic_enter_points_mall"
                    }

                    AppText {
                        x: 32
                        anchors.verticalCenter: parent.verticalCenter
                        text: "逛商城兑好物"
                        color: "#FFFFFF"
                        font.pixelSize: 12
                    }

                    Arrow {}

                    TapArea {
                        objectName: "mall"
                        onTapped: page.logic.openMall()
                    }
                }
            }

            Rectangle {
                width: parent.width
                height: 172
                radius: 8
                color: Theme.card

                AppText {
                    id: signing

                    x: 16
                    y: 16
                    text: "每日签到"
                    color: Theme.title
                    font.pixelSize: 16
                    font.bold: true
                }

                SkinImage {
                    id: hint

                    anchors.left: signing.right
                    anchors.leftMargin: 4
                    anchors.verticalCenter: signing.verticalCenter
                    width: 16
                    height: 16
                    name: "bonus_points/annotation"
                }

                TapArea {
                    objectName: "annotation"
                    anchors.fill: undefined
                    width: hint.x + 24
                    height: 44
                    onTapped: {
                        const place = hint.mapToItem(null, 0, 0);
                        page.logic.explainCalendar(place.x, place.y);
                    }
                }

                AppText {
                    objectName: "streak"
                    anchors.left: hint.right
                    anchors.leftMargin: 8
                    anchors.verticalCenter: signing.verticalCenter
                    text: (page.width < 340 ? "连续" : "已连续签到") + page.logic.streak + "天"
                    color: Theme.textSoft
                    font.pixelSize: 12
                }

                Row {
                    anchors.right: parent.right
                    anchors.rightMargin: 16
                    anchors.verticalCenter: signing.verticalCenter
                    spacing: 6

                    AppText {
                        anchors.verticalCenter: parent.verticalCenter
                        text: "签到提醒"
                        color: Theme.textSoft
                        font.pixelSize: 12
                    }

                    Rectangle {
                        width: 30
                        height: 18
                        radius: 9
                        color: page.logic.reminderOn ? "#FCA000" : Theme.disabled

                        Rectangle {
                            x: page.logic.reminderOn ? 14 : 2
                            y: 2
                            width: 14
                            height: 14
                            radius: 7
                            color: "#FFFFFF"

                            Behavior on x {
                                NumberAnimation {
                                    duration: 150
                                }
                            }
                        }

                        TapArea {
                            objectName: "reminder"
                            anchors.margins: -8
                            once: true
                            onTapped: page.logic.toggleReminder()
                        }
                    }
                }

                TabPages {
                    id: weeks

                    objectName: "weeks"
                    x: 24
                    y: 60
                    width: parent.width - 48
                    height: 96
                    pages: page.logic.calendar

                    delegate: Row {
                        id: week

                        required property var modelData

                        width: weeks.width
                        height: weeks.height

                        Repeater {
                            model: week.modelData

                            Column {
                                id: day

                                required property var modelData

                                width: weeks.width / 7
                                spacing: 8

                                Rectangle {
                                    anchors.horizontalCenter: parent.horizontalCenter
                                    width: 34
                                    height: 19
                                    radius: 9
                                    color: day.modelData.today ? "#FCA000" : "transparent"

                                    AppText {
                                        anchors.centerIn: parent
                                        text: day.modelData.name
                                        color: day.modelData.today ? "#FFFFFF" : Theme.hint
                                        font.pixelSize: 10
                                    }
                                }

                                SkinImage {
                                    anchors.horizontalCenter: parent.horizontalCenter
                                    width: 26
                                    height: 26
                                    name: day.modelData.picture
                                }

                                AppText {
                                    anchors.horizontalCenter: parent.horizontalCenter
                                    text: day.modelData.score
                                    color: day.modelData.pays ? Theme.price : Theme.text
                                    font.pixelSize: 11
                                }
                            }
                        }
                    }
                }

                WeekArrow {
                    objectName: "before"
                    x: 4
                    name: "bonus_points/left_arrow"
                    step: -1
                }

                WeekArrow {
                    objectName: "after"
                    anchors.right: parent.right
                    anchors.rightMargin: 4
                    name: "bonus_points/right_arrow"
                    step: 1
                }
            }

            PictureBox {
                width: parent.width
                height: 70
                radius: 8
                name: "bonus_points/bonus_banner"

                TapArea {
                    objectName: "comments"
                    onTapped: page.logic.offerComments()
                }
            }

            Rectangle {
                width: parent.width
                height: tasks.height + 32
                radius: 8
                color: Theme.card

                Column {
                    id: tasks

                    x: 16
                    y: 16
                    width: parent.width - 32

                    AppText {
                        text: "每日任务"
                        color: Theme.title
                        font.pixelSize: 16
                        font.bold: true
                        bottomPadding: 8
                    }

                    AppText {
                        text: "做任务，赚积分兑好礼！"
                        color: Theme.hint
                        font.pixelSize: 11
                        bottomPadding: 6
                    }

                    Repeater {
                        id: list

                        model: page.logic.tasks

                        Item {
                            id: task

                            required property int index
                            required property var modelData

                            width: tasks.width
                            height: 70

                            SkinImage {
                                anchors.verticalCenter: parent.verticalCenter
                                width: 28
                                height: 34
                                name: "bonus_points/" + (task.modelData.taskType === 1 ? "game_reward" : "pay_reward")
                            }

                            Column {
                                x: 40
                                anchors.verticalCenter: parent.verticalCenter
                                width: parent.width - 124
                                spacing: 4

                                AppText {
                                    width: parent.width
                                    text: task.modelData.taskName
                                    elide: Text.ElideRight
                                }

                                AppText {
                                    text: task.modelData.rewardScore + "积分"
                                    color: Theme.price
                                    font.pixelSize: 12
                                }
                            }

                            AppText {
                                visible: task.modelData.status === 2
                                anchors.right: parent.right
                                anchors.verticalCenter: parent.verticalCenter
                                width: 72
                                horizontalAlignment: Text.AlignHCenter
                                text: "已领取"
                                color: Theme.hint
                            }

                            GoldButton {
                                objectName: "task" + task.index
                                visible: task.modelData.status !== 2
                                anchors.right: parent.right
                                anchors.verticalCenter: parent.verticalCenter
                                width: 72
                                height: 30
                                fontSize: 14
                                weight: Font.Normal
                                colors: task.modelData.status === 0 ? ["#FDA13C", "#E85E1C"] : ["#58A8F0", "#2A74D8"]
                                textColor: "#FFFFFF"
                                text: task.modelData.status === 0 ? "去完成" : "领取"
                                onTapped: page.logic.act(task.index)
                            }

                            Rectangle {
                                visible: task.index < list.count - 1
                                anchors.bottom: parent.bottom
                                width: parent.width
                                height: 0.5
                                color: Theme.divider
                            }
                        }
                    }
                }
            }
        }
    }

    component Arrow: SkinImage {
        anchors.right: parent.right
        anchors.rightMargin: 10
        anchors.verticalCenter: parent.verticalCenter
        width: 6
        height: 10
        name: "bonus_points/arrow_points_mall"
    }

    component WeekArrow: SkinImage {
        id: arrow

        property int step

        y: 96
        width: 10
        height: 14
        fit: "contain"

        TapArea {
            anchors.margins: -18
            onTapped: weeks.show(Math.max(0, Math.min(weeks.count - 1, weeks.currentIndex + arrow.step)))
        }
    }
}
