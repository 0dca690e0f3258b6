import QtQuick
import portal

Page {
    id: page

    title: "权限设置"

    Column {
        width: parent.width

        Repeater {
            model: [["设备信息权限", "读取设备通话状态和识别码"], ["读取设备上的照片及文件", "用于更新软件、更换头像和保存截图"], ["录制音频", "允许游戏内语音对话"], ["使用相机", "用于扫码登录、拍照"]]

            SettingRow {
                required property var modelData
                required property int index
                readonly property var granted: page.logic.states[index]
                readonly property bool known: granted !== undefined && granted !== null

                objectName: "permission" + index
                title: modelData[0]
                detail: modelData[1]
                value: !known ? "" : granted ? "已允许" : "未设置"
                risky: known && !granted
                showArrow: true
                showDivider: true
                onTapped: page.logic.openSystemSettings()
            }
        }
    }
}
