import QtQuick
import portal

Page {
    id: page

    title: "我要反馈"
    loading: logic.status === PageLogic.Loading
    trailing: QuestionIcon {
        onTapped: page.logic.openChat()
    }

    Column {
        width: parent.width

        AppText {
            height: 44
            leftPadding: 16
            verticalAlignment: Text.AlignVCenter
            text: App.styled([["选择问题类型"], [" *", Theme.warning.toString()]])
            textFormat: Text.StyledText
            color: Theme.title
            font.bold: true
        }

        Repeater {
            id: types

            model: page.logic.types

            SettingRow {
                required property int index
                required property string modelData

                objectName: "type" + index
                title: modelData
                showArrow: true
                showDivider: index < types.count - 1
                onTapped: page.logic.choose(index)
            }
        }
    }

    LoadFailed {
        anchors.horizontalCenter: parent.horizontalCenter
        y: 160
        logic: page.logic
    }
}
