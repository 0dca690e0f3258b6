// Up to five devices at once.
import QtQuick
import portal

Page {
    id: page

    readonly property var type: logic.types[logic.type]
    readonly property color accent: type ? ["#B27B40", "#FD517D", "#6758F1"][type.gameType] : "#FD517D"

    title: "批量购买"
    loading: logic.status === PageLogic.Loading

    Flickable {
        anchors.fill: parent
        anchors.bottomMargin: bar.height
        visible: page.logic.status === PageLogic.Success
        contentHeight: rows.height + 12
        boundsBehavior: Flickable.StopAtBounds

        Column {
            id: rows

            x: 16
            width: parent.width - 32
            topPadding: 14
            spacing: 14

            AppText {
                text: "选择类型："
                font.pixelSize: 12
            }

            Row {
                spacing: 10

                Repeater {
                    model: page.logic.types

                    PictureBox {
                        id: choice

                        required property int index
                        required property var modelData

                        width: (rows.width - 20) / 3
                        height: width / 2.5
                        radius: 8
                        name: "play_games/icon_cloud_device_bulk_purchase_type_" + ["all", "rj", "jvq"][modelData.gameType] + (index === page.logic.type ? "_select" : "")

                        AppText {
                            anchors.centerIn: parent
                            width: parent.width - 8
                            horizontalAlignment: Text.AlignHCenter
                            text: choice.modelData.name
                            color: choice.index === page.logic.type ? "#FFFFFF" : Theme.text
                            font.pixelSize: 16
                            font.bold: true
                            elide: Text.ElideRight
                        }

                        TapArea {
                            objectName: "type" + choice.index
                            onTapped: page.logic.chooseType(choice.index)
                        }
                    }
                }
            }

            AppText {
                width: parent.width
                text: "购买数量：(最多同时拥有5台云设备，当前可购买数量: " + page.logic.room + ")"
                font.pixelSize: 12
                wrapMode: Text.Wrap
            }

            Row {
                spacing: 10

                Repeater {
                    model: 5

                    Rectangle {
                        id: number

                        required property int index
                        readonly property bool chosen: index + 1 === page.logic.count
                        readonly property bool allowed: index < page.logic.room

                        width: (rows.width - 40) / 5
                        height: width * 22 / 31
                        radius: 6
                        color: Theme.card
                        opacity: allowed ? 1 : 0.45
                        border.width: 1
                        border.color: chosen ? page.accent : "transparent"

                        AppText {
                            anchors.centerIn: parent
                            text: (number.index + 1) + "台"
                            color: number.chosen ? page.accent : Theme.text
                        }

                        TapArea {
                            objectName: "count" + (number.index + 1)
                            onTapped: page.logic.chooseCount(number.index + 1)
                        }
                    }
                }
            }

            AppText {
                text: "选择套餐："
                font.pixelSize: 12
            }

            PackageRow {
                x: -16
                objectName: "package"
                width: page.width
                packages: page.logic.packages
                selected: page.logic.selected
                onChosen: id => page.logic.select(id)
            }
        }
    }

    BuyBar {
        id: bar

        anchors.bottom: parent.bottom
        width: parent.width
        visible: page.logic.status === PageLogic.Success
        logic: page.logic
        count: page.logic.count
        button: "立即购买"
        onHintTapped: page.logic.open("/CloudGamesSupportVersionPage")
    }

    LoadFailed {
        anchors.centerIn: parent
        logic: page.logic
    }
}
