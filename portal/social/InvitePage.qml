import QtQuick
import portal

Rectangle {
    id: page

    required property var logic
    readonly property var invite: logic.invite

    color: Theme.dark ? "#2A1C12" : "#FFE7C7"

    Flickable {
        id: view

        objectName: "invite"
        anchors.fill: parent
        contentHeight: rows.height + 28
        boundsBehavior: Flickable.StopAtBounds

        Column {
            id: rows

            width: parent.width
            spacing: 14

            PictureBox {
                id: head

                readonly property real unit: width / 390 // what lies on the picture grows with it

                width: parent.width
                height: width * 1.12
                name: "invite/invite_top_bg"

                Rectangle {
                    visible: page.invite.pollMessages.length > 0
                    anchors.horizontalCenter: parent.horizontalCenter
                    y: 96
                    width: 270
                    height: 38
                    radius: 19
                    color: "#66000000"

                    Ticker {
                        anchors.fill: parent
                        anchors.leftMargin: 14
                        anchors.rightMargin: 14
                        entries: page.invite.pollMessages
                        lines: 2
                        interval: 2000
                        duration: 500
                        color: "#FFFFFF"
                        fontSize: 12
                        align: Text.AlignHCenter
                    }
                }

                IconButton {
                    objectName: "enterCode"
                    visible: page.logic.takesCode
                    anchors.right: parent.right
                    y: parent.height * 0.6
                    width: 92
                    height: 34
                    name: "invite/invite_input_code_btn"
                    onTapped: page.logic.enterCode()
                }

                AppText {
                    objectName: "code"
                    visible: page.invite.inviteCode !== ""
                    anchors.horizontalCenter: parent.horizontalCenter
                    anchors.bottom: buttons.top
                    anchors.bottomMargin: 14 * head.unit
                    text: App.styled([["我的邀请码：" + page.invite.inviteCode], [" 复制", "#FFD65C", true]])
                    textFormat: Text.StyledText
                    color: "#FFFFFF"
                    font.pixelSize: 15

                    TapArea {
                        objectName: "copyCode"
                        anchors.margins: -8
                        onTapped: page.logic.copyCode()
                    }
                }

                Row {
                    id: buttons

                    anchors.horizontalCenter: parent.horizontalCenter
                    anchors.bottom: parent.bottom
                    anchors.bottomMargin: 22 * head.unit
                    spacing: 16

                    IconButton {
                        objectName: "cards"
                        width: 156 * head.unit
                        height: 48 * head.unit
                        name: "invite/invite_share_image_icon"
                        onTapped: page.logic.showCards()
                    }

                    IconButton {
                        objectName: "copyLink"
                        width: 156 * head.unit
                        height: 48 * head.unit
                        name: "invite/invite_copy_url_icon"
                        onTapped: page.logic.copyLink()
                    }
                }
            }

            Card {
                Item {
                    width: parent.width
                    height: 22

                    AppText {
                        text: "我的奖励"
                        color: Theme.title
                        font.pixelSize: 16
                        font.bold: true
                    }

                    AppText {
                        anchors.right: parent.right
                        anchors.verticalCenter: parent.verticalCenter
                        text: "积分明细 ›"
                        color: Theme.hint
                        font.pixelSize: 12

                        TapArea {
                            objectName: "history"
                            anchors.margins: -8
                            onTapped: page.logic.open("/integral_detail_screen")
                        }
                    }
                }

                LoadFailed {
                    anchors.horizontalCenter: parent.horizontalCenter
                    logic: page.logic
                }

                Row {
                    visible: page.logic.status !== PageLogic.Error
                    width: parent.width
                    topPadding: 6

                    Figure {
                        objectName: "friends"
                        number: page.invite.inviteNum
                        unit: "人"
                        caption: "成功邀请"
                    }

                    Figure {
                        objectName: "rewards"
                        number: page.invite.cumulativeRewards
                        unit: "分"
                        caption: "累计奖励(积分)"
                    }
                }

                GoldButton {
                    objectName: "spend"
                    width: parent.width
                    enabled: page.invite.cumulativeRewards >= 1
                    text: "去使用"
                    onTapped: page.logic.open("/integral_mall_screen")
                }
            }

            Card {
                AppText {
                    anchors.horizontalCenter: parent.horizontalCenter
                    text: "邀请攻略"
                    color: Theme.title
                    font.pixelSize: 16
                    font.bold: true
                }

                Row {
                    width: parent.width

                    Repeater {
                        model: [["first", "发送链接\n邀请好友"], ["second", "好友注册\n并实名认证"], ["third", "邀请成功\n得1000积分"]]

                        Column {
                            required property var modelData

                            width: parent.width / 3
                            spacing: 8

                            SkinImage {
                                anchors.horizontalCenter: parent.horizontalCenter
                                width: 52
                                height: 52
                                name: "invite/invite_strategy_" + parent.modelData[0] + "_icon"
                            }

                            AppText {
                                anchors.horizontalCenter: parent.horizontalCenter
                                horizontalAlignment: Text.AlignHCenter
                                text: parent.modelData[1]
                                font.pixelSize: 12
                                lines: 1.4
                            }
                        }
                    }
                }

                AppText {
                    width: parent.width
                    text: App.styled([[page.logic.rules[0]], [page.logic.rules[1], Theme.warning.toString(), true], [page.logic.rules[2]]])
                    textFormat: Text.StyledText
                    color: Theme.textSoft
                    font.pixelSize: 12
                    lines: 1.6
                    wrapMode: Text.Wrap
                }
            }
        }
    }

    TitleBar {
        readonly property bool shown: view.contentY > 64

        width: parent.width
        logic: page.logic
        title: shown ? "邀请赚钱" : ""
        color: shown ? Theme.titleBar : "transparent"
    }

    component Card: Rectangle {
        default property alias content: inside.data

        x: 16
        width: rows.width - 32
        height: inside.height + 32
        radius: 12
        color: Theme.card

        Column {
            id: inside

            x: 16
            y: 16
            width: parent.width - 32
            spacing: 14
        }
    }

    component Figure: Column {
        id: figure

        property int number
        property string unit
        property string caption

        width: parent.width / 2
        spacing: 4

        AppText {
            objectName: figure.objectName + "Number"
            anchors.horizontalCenter: parent.horizontalCenter
            text: (page.logic.status === PageLogic.Success ? figure.number : "--") + figure.unit
            color: Theme.price
            font.pixelSize: 24
            font.bold: true
        }

        AppText {
            anchors.horizontalCenter: parent.horizontalCenter
            text: figure.caption
            color: Theme.hint
            font.pixelSize: 12
        }
    }
}
