import QtQuick
import portal

Sheet {
    id: sheet

    title: Theme.dark ? "深色模式设置" : "浅色模式设置"

    Row {
        anchors.horizontalCenter: parent.horizontalCenter
        spacing: 40

        Repeater {
            model: 2 // light, dark

            Column {
                id: option

                required property int index
                readonly property bool chosen: (index === 1) === Theme.dark

                spacing: 10

                IconButton {
                    objectName: option.index === 0 ? "light" : "dark"
                    width: 110
                    height: 160
                    name: "icon_change_model_dialog_" + (option.index === 0 ? "white" : "dark") + (option.chosen ? "_select" : "")
                    onTapped: sheet.logic.choose(option.index === 1)
                }

                AppText {
                    anchors.horizontalCenter: parent.horizontalCenter
                    text: option.index === 0 ? "浅色" : "深色"
                    color: option.chosen ? Theme.link : Theme.text
                }
            }
        }
    }

    IconButton {
        parent: sheet
        objectName: "close"
        anchors.right: parent.right
        anchors.rightMargin: 16
        y: 16
        width: 24
        height: 24
        name: "ic_share_close"
        onTapped: sheet.logic.close()
    }
}
