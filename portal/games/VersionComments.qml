// The comments on a version: the user's own above, the others' below.
import QtQuick
import portal

RefreshList {
    id: list

    pullDown: false
    classicFooter: false
    endText: "- 涉嫌违规的留言将被隐藏 -"

    component Heading: Item {
        property string icon
        property alias text: label.text

        width: parent ? parent.width : 0
        height: 48

        SkinImage {
            id: sign

            x: 16
            anchors.verticalCenter: parent.verticalCenter
            width: 20
            height: 20
            name: parent.icon
        }

        AppText {
            id: label

            anchors.left: sign.right
            anchors.leftMargin: 6
            anchors.verticalCenter: parent.verticalCenter
            color: Theme.title
            font.pixelSize: 16
            font.bold: true
        }
    }

    header: Column {
        width: list.width

        Heading {
            icon: "version_comment_icon"
            text: "我的评价"
        }

        Loader {
            width: parent.width
            sourceComponent: list.logic.hasOwn ? own : invitation
        }

        Heading {
            icon: "version_comment_player_icon"
            text: "玩家评价"

            Rectangle {
                anchors.right: parent.right
                anchors.rightMargin: 16
                anchors.verticalCenter: parent.verticalCenter
                width: 124
                height: 26
                radius: 13
                color: Theme.chip

                Row {
                    anchors.fill: parent

                    Repeater {
                        model: ["按时间", "按时长"]

                        Rectangle {
                            id: way

                            required property int index
                            required property string modelData
                            readonly property bool chosen: (index === 1) === list.logic.sortsByPlayTime

                            width: 62
                            height: 26
                            radius: 13
                            color: chosen ? Theme.card : "transparent"
                            border.width: chosen ? 1 : 0
                            border.color: Theme.border

                            AppText {
                                anchors.centerIn: parent
                                text: way.modelData
                                color: way.chosen ? Theme.title : Theme.hint
                                font.pixelSize: 11
                                font.bold: way.chosen
                            }

                            TapArea {
                                anchors.topMargin: -8
                                anchors.bottomMargin: -8
                                objectName: way.modelData
                                onTapped: list.logic.sortByPlayTime(way.index === 1)
                            }
                        }
                    }
                }
            }
        }

        EmptyView {
            visible: list.view.count === 0 && list.logic.footer === ListLogic.NoMore
            width: parent.width
            text: "暂无内容"
        }
    }

    delegate: CommentItem {
        required property int index
        required property var model

        width: list.width
        comment: model
        row: index
        logic: list.logic
        showsDivider: index < list.view.count - 1
    }

    Component {
        id: own

        CommentItem {
            comment: list.logic.own
            row: -1
            logic: list.logic
            showsDivider: false
        }
    }

    Component {
        id: invitation

        Item {
            height: 116

            Rectangle {
                x: 16
                y: 4
                width: parent.width - 32
                height: 100
                radius: 8
                color: Theme.card

                Row {
                    anchors.horizontalCenter: parent.horizontalCenter
                    y: 22
                    spacing: 20

                    Repeater {
                        model: 5

                        SkinImage {
                            width: 20
                            height: 20
                            name: "comment_score_no"
                        }
                    }
                }

                AppText {
                    anchors.horizontalCenter: parent.horizontalCenter
                    y: 60
                    text: "轻点发布我的评价"
                    color: Theme.hint
                }

                TapArea {
                    objectName: "writeComment"
                    throttle: 3000
                    onTapped: list.logic.publishOrEdit()
                }
            }
        }
    }
}
