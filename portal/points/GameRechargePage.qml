import QtQuick
import portal

Page {
    id: page

    readonly property var row: logic.coupon
    readonly property var coupon: row.coupon
    readonly property var server: logic.server
    readonly property bool hasServer: server.name !== undefined

    title: "游戏充值"
    loading: logic.status === PageLogic.Loading

    Flickable {
        anchors.fill: parent
        anchors.bottomMargin: 64
        visible: page.logic.status === PageLogic.Success
        contentHeight: rows.height + 24
        boundsBehavior: Flickable.StopAtBounds

        Column {
            id: rows

            x: 16
            y: 12
            width: parent.width - 32
            spacing: 12

            AppText {
                visible: page.logic.fixed && text !== ""
                text: page.coupon.groupName
                color: Theme.title
                font.pixelSize: 18
                font.bold: true
            }

            Card {
                AppText {
                    text: "充值账号"
                    color: Theme.hint
                }

                AppText {
                    objectName: "account"
                    text: page.coupon.userName
                    color: Theme.title
                    font.pixelSize: 18
                    font.bold: true
                }
            }

            Card {
                AppText {
                    text: "游戏区服"
                    color: Theme.hint
                }

                AppText {
                    visible: page.logic.fixed
                    text: page.coupon.serverName
                    font.pixelSize: 16
                }

                Item {
                    visible: !page.logic.fixed
                    width: parent.width
                    height: 40

                    NetImage {
                        visible: page.hasServer
                        width: 40
                        height: 40
                        radius: 6
                        url: page.hasServer && page.server.icon.startsWith("http") ? page.server.icon : ""
                        error: page.hasServer && !page.server.icon.startsWith("http") ? page.server.icon : "ad_picture_error"
                    }

                    Column {
                        x: page.hasServer ? 50 : 0
                        width: parent.width - x - 24
                        anchors.verticalCenter: parent.verticalCenter
                        spacing: 4

                        AppText {
                            visible: page.hasServer
                            width: parent.width
                            text: page.hasServer ? page.server.game : ""
                            font.bold: true
                            elide: Text.ElideRight
                        }

                        AppText {
                            objectName: "server"
                            width: parent.width
                            text: page.hasServer ? page.server.name : "请选择游戏区服"
                            color: page.hasServer ? Theme.textSoft : Theme.hint
                            elide: Text.ElideRight
                        }
                    }

                    SkinImage {
                        anchors.right: parent.right
                        anchors.verticalCenter: parent.verticalCenter
                        width: 16
                        height: 16
                        name: "right"
                    }

                    TapArea {
                        objectName: "chooseServer"
                        onTapped: page.logic.chooseServer()
                    }
                }

                Item {
                    width: parent.width
                    height: 24

                    AppText {
                        anchors.verticalCenter: parent.verticalCenter
                        text: "充值类型"
                        color: Theme.hint
                    }

                    Rectangle {
                        anchors.right: parent.right
                        anchors.verticalCenter: parent.verticalCenter
                        width: 44
                        height: 22
                        radius: 4
                        color: "#FCA000"

                        AppText {
                            anchors.centerIn: parent
                            text: "元宝"
                            color: Theme.goldText
                            font.pixelSize: 12
                        }
                    }
                }
            }

            Card {
                AppText {
                    text: "选择充值券"
                    color: Theme.hint
                }

                CouponCard {
                    width: parent.width
                    chosen: true
                    model: page.row
                }
            }
        }
    }

    Rectangle {
        anchors.bottom: parent.bottom
        width: parent.width
        height: 64
        visible: page.logic.status === PageLogic.Success
        color: Theme.bottomBar

        AppText {
            objectName: "money"
            x: 16
            anchors.verticalCenter: parent.verticalCenter
            text: App.styled([["充值数量："], [page.coupon.moneyChang.toString(), Theme.link.toString(), true], [" 元宝"]])
            textFormat: Text.StyledText
        }

        GoldButton {
            objectName: "use"
            anchors.right: parent.right
            anchors.rightMargin: 16
            anchors.verticalCenter: parent.verticalCenter
            width: 130
            height: 42
            fontSize: 15
            text: "使用充值券"
            enabled: page.logic.usable
            onTapped: page.logic.use()
        }
    }

    LoadFailed {
        anchors.horizontalCenter: parent.horizontalCenter
        y: 120
        logic: page.logic
    }

    component Card: Rectangle {
        default property alias content: inside.data

        width: rows.width
        height: inside.height + 28
        radius: 8
        color: Theme.card

        Column {
            id: inside

            x: 14
            y: 14
            width: parent.width - 28
            spacing: 10
        }
    }
}
