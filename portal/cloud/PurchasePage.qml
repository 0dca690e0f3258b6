// New devices by the games that they play, or more time for one.
import QtQuick
import portal

Page {
    id: page

    title: logic.renews ? "设备续费" : "购买云设备"
    bar.ownBack: true
    bar.onBackTapped: logic.leave()
    loading: logic.status === PageLogic.Loading
    trailing: TextButton {
        objectName: "bulk"
        visible: !page.logic.renews
        text: "批量购买"
        color: Theme.hint
        inset: 4
        onTapped: page.logic.open("/cloud_device_bulk_purchase_screen")
    }

    Loader {
        anchors.fill: parent
        anchors.bottomMargin: bar.height
        visible: page.logic.status === PageLogic.Success
        sourceComponent: page.logic.renews ? renewal : purchase
    }

    BuyBar {
        id: bar

        anchors.bottom: parent.bottom
        width: parent.width
        visible: page.logic.status === PageLogic.Success
        logic: page.logic
        count: page.logic.renews ? 0 : page.logic.count
        onHintTapped: page.logic.open("/CloudGamesSupportVersionPage")
    }

    LoadFailed {
        anchors.centerIn: parent
        logic: page.logic
    }

    Component {
        id: renewal

        Column {
            DeviceHeader {
                width: parent.width
                device: page.logic.device
            }

            AppText {
                leftPadding: 16
                topPadding: 22
                bottomPadding: 10
                text: "请选择续费套餐"
            }

            PackageRow {
                objectName: "package"
                width: parent.width
                packages: page.logic.packages
                selected: page.logic.selected
                renews: true
                onChosen: id => page.logic.select(id)
            }
        }
    }

    Component {
        id: purchase

        Flickable {
            contentHeight: rows.height + 12
            boundsBehavior: Flickable.StopAtBounds

            Column {
                id: rows

                width: parent.width
                topPadding: 10
                spacing: 10

                Rectangle {
                    visible: page.logic.notice !== ""
                    x: 12
                    width: parent.width - 24
                    height: 30
                    radius: 8
                    color: Theme.card

                    SkinImage {
                        x: 10
                        anchors.verticalCenter: parent.verticalCenter
                        width: 16
                        height: 16
                        name: "play_games/ic_cloud_device_purchase_notice"
                    }

                    Marquee {
                        x: 34
                        anchors.verticalCenter: parent.verticalCenter
                        width: parent.width - 46
                        text: page.logic.notice
                        color: Theme.textSoft
                        font.pixelSize: 12
                        duration: 20000
                        loop: false
                    }
                }

                Repeater {
                    model: page.logic.sections

                    Item {
                        id: section

                        required property var modelData
                        readonly property int type: modelData.gameType

                        x: 12
                        width: rows.width - 24
                        height: 196

                        PictureBox {
                            anchors.fill: parent
                            radius: 8
                            fit: "cover"
                            name: "play_games/icon_cloud_device_purchase_support_" + ["all", "rj", "jvq"][section.type]
                        }

                        AppText {
                            id: name

                            x: 14
                            y: 12
                            text: section.modelData.title
                            color: "#FFFFFF"
                            font.pixelSize: 17
                            font.bold: true
                        }

                        AppText {
                            anchors.left: name.right
                            anchors.leftMargin: 8
                            anchors.right: parent.right
                            anchors.rightMargin: 10
                            anchors.baseline: name.baseline
                            text: section.modelData.subtitle
                            color: "#FFFFFF"
                            font.pixelSize: 12
                            elide: Text.ElideRight
                        }

                        PackageRow {
                            objectName: "package" + section.type + "."
                            y: 48
                            width: parent.width
                            packages: section.modelData.packages
                            selected: page.logic.selected
                            follows: true
                            onChosen: id => page.logic.select(id)
                        }
                    }
                }

                Rectangle {
                    visible: events.count > 0
                    x: 12
                    width: parent.width - 24
                    height: zone.height + 56
                    radius: 8
                    color: Theme.card

                    AppText {
                        x: 12
                        y: 12
                        text: "活动专区"
                        color: Theme.title
                        font.pixelSize: 16
                        font.weight: Font.DemiBold
                    }

                    Flow {
                        id: zone

                        x: 12
                        y: 44
                        width: parent.width - 24
                        spacing: 10

                        Repeater {
                            id: events

                            model: page.logic.events

                            NetImage {
                                id: event

                                required property int index
                                required property var modelData

                                width: (zone.width - 10) / 2
                                height: width * 69 / 160
                                radius: 8
                                url: modelData.picUrl

                                TapArea {
                                    objectName: "event" + event.index
                                    onTapped: page.logic.openEvent(event.index)
                                }
                            }
                        }
                    }
                }

                ServiceNotice {
                    x: 12
                    width: parent.width - 24
                    service: page.logic.service
                }
            }
        }
    }
}
