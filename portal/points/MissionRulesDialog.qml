import QtQuick
import portal

Rectangle {
    id: dialog

    required property var logic

    width: (parent ? parent.width : 390) * 0.785
    height: rules.height + 40
    radius: 12
    color: Theme.dialog

    Column {
        id: rules

        x: 20
        y: 20
        width: parent.width - 40
        spacing: 10

        AppText {
            anchors.horizontalCenter: parent.horizontalCenter
            text: "规则"
            color: Theme.dialogTitle
            font.pixelSize: 17
            font.bold: true
        }

        Repeater {
            model: ["单个玩家账号每日最多领取5个任务", "单个玩家账号同时最多领取2个任务", "领取任务，最低积分余额需要100", "领取任务后，在指定时间内未完成任务，会扣除50积分", "充值券需在相应区服正式开区并创建新角色后，前往【充值券】页面使用", "通过多开、脚本行为恶意领取任务的，将会收到积分清零处罚，严重者将做封停账号处理"]

            Row {
                required property int index
                required property string modelData

                AppText {
                    width: 20
                    text: index + 1 + "."
                    color: Theme.dialogText
                    font.pixelSize: 13
                }

                AppText {
                    width: rules.width - 20
                    text: modelData
                    color: Theme.dialogText
                    font.pixelSize: 13
                    lines: 1.5
                    wrapMode: Text.Wrap
                }
            }
        }

        GoldButton {
            objectName: "understood"
            width: parent.width
            height: 40
            text: "我知道了"
            onTapped: dialog.logic.close()
        }
    }
}
