import QtQuick
import portal

Page {
    id: page

    title: "设备升级"
    loading: logic.status === PageLogic.Loading

    Flickable {
        anchors.fill: parent
        anchors.bottomMargin: bar.height
        visible: page.logic.status === PageLogic.Success
        contentHeight: rows.height + 12
        boundsBehavior: Flickable.StopAtBounds

        Column {
            id: rows

            width: parent.width
            spacing: 10

            DeviceHeader {
                width: parent.width
                device: page.logic.device
            }

            AppText {
                x: 16
                text: "当前套餐"
            }

            PackageCard {
                objectName: "currentPackage"
                x: 16
                modelData: page.logic.current
                current: true
                upgrades: true
            }

            Item {
                width: parent.width
                height: 24

                AppText {
                    id: label

                    x: 16
                    anchors.verticalCenter: parent.verticalCenter
                    text: "请选择升级套餐"
                }

                SkinImage {
                    id: mark

                    anchors.left: label.right
                    anchors.leftMargin: 6
                    anchors.verticalCenter: parent.verticalCenter
                    width: 16
                    height: 16
                    name: "play_games/icon_cloud_hang_device_detail_tips"
                }

                TapArea {
                    objectName: "explain"
                    onTapped: {
                        const place = mark.mapToItem(null, 0, 0);
                        page.logic.explain(place.x, place.y);
                    }
                }
            }

            PackageRow {
                objectName: "package"
                width: parent.width
                packages: page.logic.packages
                selected: page.logic.selected
                byPlace: true
                upgrades: true
                onChosen: place => page.logic.selected = place
            }
        }
    }

    BuyBar {
        id: bar

        anchors.bottom: parent.bottom
        width: parent.width
        visible: page.logic.status === PageLogic.Success
        logic: page.logic
        hint: "点击查看云设备升级规则说明"
        icon: "play_games/ic_cloud_device_upgrade"
        onHintTapped: page.logic.open("/cloud_device_upgrade_rule_screen")
    }

    LoadFailed {
        anchors.centerIn: parent
        logic: page.logic
    }
}
