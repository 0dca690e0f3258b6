import QtQuick
import portal

FormPage {
    id: page

    readonly property bool isDevice: logic.form === 2
    readonly property bool isPayout: logic.form === 1

    title: "收货信息"
    loading: logic.busy || (isDevice && logic.status === PageLogic.Loading)

    Connections { // the address that was used last, unless another one is begun already
        target: page.logic
        function onChanged() {
            if (page.isDevice || name.text + phone.text + address.text !== "")
                return;
            name.text = page.logic.address.userName;
            phone.text = page.logic.address.phone;
            address.item.text = page.logic.address.address;
        }
    }

    Column {
        visible: !page.isDevice
        width: parent.width
        topPadding: 8

        LabeledInputRow {
            id: name

            objectName: "name"
            labelWidth: 64
            label: "收货人"
            hint: "名字"
            limit: 10
            field.clears: true
        }

        LabeledInputRow {
            id: phone

            objectName: "phone"
            labelWidth: 64
            label: "手机号码"
            hint: "手机号"
            digits: true
            limit: 11
            field.clears: true
        }

        Loader {
            id: address

            readonly property string text: item ? item.text : ""

            width: parent.width
            sourceComponent: page.isPayout ? messenger : street
        }
    }

    Component {
        id: messenger

        LabeledInputRow {
            objectName: "address"
            labelWidth: 64
            label: "微信号"
            hint: "微信号"
            limit: 20
            field.refused: "[^-_+%a-zA-Z0-9]"
            field.plain: true
            field.clears: true
            showDivider: false
        }
    }

    Component {
        id: street

        Rectangle {
            property alias text: lines.text

            implicitHeight: 84
            color: Theme.card

            AppText {
                x: 16
                y: 14
                text: "详细地址"
                font.pixelSize: 16
            }

            TextArea {
                id: lines

                objectName: "address"
                x: 96
                y: 15
                width: parent.width - x - 16
                height: 60
                hint: "省/市/区/街道/小区楼栋/乡村名称"
            }
        }
    }

    Column {
        visible: page.isDevice && page.logic.status === PageLogic.Success
        width: parent.width
        topPadding: 8
        spacing: 8

        LabeledInputRow {
            enabled: false
            label: "账号"
            text: page.logic.account
            showDivider: false
        }

        AppText {
            x: 16
            topPadding: 8
            text: "设备选择"
            color: Theme.hint
            font.pixelSize: 13
        }

        Repeater {
            model: page.logic.devices

            Rectangle {
                id: device

                required property int index
                required property var modelData
                readonly property bool on: index === page.logic.selected

                x: 16
                width: page.width - 32
                height: 62
                radius: 8
                color: Theme.card
                opacity: modelData.allowed ? 1 : 0.45
                border.width: 1
                border.color: on ? "#FCA000" : "transparent"

                Column {
                    x: 14
                    anchors.verticalCenter: parent.verticalCenter
                    spacing: 5

                    AppText {
                        text: device.modelData.name
                    }

                    AppText {
                        text: App.styled([["剩余时长： "], [device.modelData.left, device.modelData.urgent && device.modelData.allowed ? Theme.warning.toString() : ""]])
                        textFormat: Text.StyledText
                        color: Theme.hint
                        font.pixelSize: 12
                    }
                }

                SelectMark {
                    visible: device.modelData.allowed
                    anchors.right: parent.right
                    anchors.rightMargin: 14
                    anchors.verticalCenter: parent.verticalCenter
                    selected: device.on
                }

                TapArea {
                    objectName: "device" + device.index
                    onTapped: page.logic.select(device.index)
                }
            }
        }
    }

    LoadFailed {
        anchors.horizontalCenter: parent.horizontalCenter
        visible: page.isDevice && page.logic.status === PageLogic.Error
        topPadding: 100
        logic: page.logic
    }

    Item {
        width: 1
        height: 14
    }

    GoldButton {
        readonly property bool complete: page.isDevice ? page.logic.selected >= 0 : name.text !== "" && phone.text !== "" && address.text !== ""

        objectName: "submit"
        x: 16
        width: parent.width - 32
        fontSize: 15
        throttle: 2000
        text: page.isPayout ? "下一步" : "提交"
        colors: complete ? Theme.gold : [Theme.disabled] // an incomplete form is told so at a tap
        textColor: complete ? Theme.goldText : Theme.disabledText
        onTapped: page.logic.hand(name.text, phone.text, address.text)
    }
}
