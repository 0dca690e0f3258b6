// The cloud devices, or what they are good for.
import QtQuick
import portal

Item {
    id: page

    required property var logic
    readonly property bool hasDevices: list.view.count > 0

    RefreshList {
        id: list

        objectName: "cloudDevices"
        anchors.fill: parent
        logic: page.logic
        pullUp: false
        spacing: 10
        header: page.hasDevices ? gap : introduction
        view.footer: ending

        delegate: DeviceCard {
            required property int index

            x: 12
            width: ListView.view.width - 24
            onActed: action => page.logic.run(action, index)
            onRenamed: page.logic.rename(index)
        }
    }

    LoadingOverlay {
        loading: page.logic.status === PageLogic.Loading
    }

    EmptyView {
        anchors.centerIn: parent
        visible: page.logic.status === PageLogic.Error
        text: "加载失败，请检查网络是否正常~"
        action: "重新加载"
        onTapped: page.logic.reload()
    }

    GoldButton {
        objectName: "buyDevice"
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 20
        width: 180
        colors: page.logic.canBuy ? Theme.gold : [Theme.disabled]
        textColor: page.logic.canBuy ? Theme.goldText : Theme.disabledText
        text: page.hasDevices ? "加购设备" : "购买设备"
        onTapped: page.logic.buy(8)
    }

    Component {
        id: gap

        Item {
            width: 1
            height: 10
        }
    }

    Component {
        id: ending

        Item {
            width: page.width
            height: (history.visible ? 44 : 0) + 84

            Row {
                id: history

                visible: page.logic.hasPurchased
                anchors.horizontalCenter: parent.horizontalCenter
                height: 44
                spacing: 2

                AppText {
                    anchors.verticalCenter: parent.verticalCenter
                    text: "历史设备记录"
                    color: Theme.hint
                }

                RowTrailingMark {
                    anchors.verticalCenter: parent.verticalCenter
                }
            }

            TapArea {
                objectName: "expiredDevices"
                anchors.bottomMargin: 84 // there is the button
                enabled: history.visible
                throttle: 2000
                onTapped: page.logic.open("/cloud_game_expired_device_screen")
            }
        }
    }

    Component {
        id: introduction

        Column {
            width: page.width
            visible: page.logic.status === PageLogic.Empty
            topPadding: 12
            spacing: 16

            NetImage {
                x: 12
                width: parent.width - 24
                height: width * 1.333
                radius: 8
                fit: "fill"
                url: Theme.dark ? page.logic.pictureDark : page.logic.pictureLight

                TapArea {
                    objectName: "cloudIntroduction"
                    onTapped: page.logic.buy(6)
                }
            }

            Item {
                visible: versions.count > 0
                x: 12
                width: parent.width - 24
                height: 20

                AppText {
                    text: "以下游戏版本支持云挂机"
                    color: Theme.title
                    font.pixelSize: 15
                }

                TextButton {
                    objectName: "moreVersions"
                    anchors.right: parent.right
                    anchors.verticalCenter: parent.verticalCenter
                    throttle: 2000
                    text: "查看更多"
                    color: Theme.hint
                    font.pixelSize: 12
                    onTapped: page.logic.open("/CloudGamesSupportVersionPage")
                }
            }

            Grid {
                x: 12
                columns: 3
                spacing: 12

                Repeater {
                    id: versions

                    model: page.logic.versions

                    Column {
                        id: version

                        required property var modelData

                        width: (page.width - 48) / 3
                        spacing: 4

                        NetImage {
                            width: parent.width
                            height: width * 0.75
                            radius: 6
                            url: version.modelData.screenshot
                        }

                        AppText {
                            width: parent.width
                            text: version.modelData.versionName
                            font.pixelSize: 12
                            elide: Text.ElideRight
                            horizontalAlignment: Text.AlignHCenter
                        }
                    }
                }
            }
        }
    }
}
