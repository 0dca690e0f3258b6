import QtQuick
import portal

Page {
    id: page

    title: "联系我们"

    Column {
        width: parent.width

        Repeater {
            model: page.logic.contacts

            SettingRow {
                id: row

                required property var modelData
                required property int index

                title: modelData.label
                detail: modelData.value
                showDivider: true

                GoldButton {
                    objectName: "copy" + row.index
                    width: 64
                    height: 28
                    text: "复制"
                    fontSize: 13
                    onTapped: page.logic.copy(row.modelData.value)
                }
            }
        }
    }
}
