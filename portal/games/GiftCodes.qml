// Codes that bring gifts in the game, each with a link that copies it.
import QtQuick
import portal

Column {
    id: gifts

    property var model: []

    spacing: 10

    Repeater {
        model: gifts.model

        Column {
            id: gift

            required property int index
            required property var modelData

            width: gifts.width
            spacing: 4

            Item {
                width: parent.width
                height: Math.max(code.implicitHeight, 28)

                AppText {
                    id: code

                    anchors.verticalCenter: parent.verticalCenter
                    width: parent.width - copy.width - 8
                    text: gift.modelData.title + "：" + gift.modelData.code
                    color: Theme.title
                    maximumLineCount: 2
                    wrapMode: Text.WrapAnywhere
                    elide: Text.ElideRight
                }

                TextButton {
                    id: copy

                    objectName: "copyGift" + gift.index
                    anchors.right: parent.right
                    anchors.verticalCenter: parent.verticalCenter
                    text: "复制"
                    color: Theme.link
                    onTapped: App.copy(gift.modelData.code, "礼包码复制成功")
                }
            }

            AppText {
                visible: gift.modelData.reward !== ""
                width: parent.width
                text: "礼包奖励：" + gift.modelData.reward
                color: Theme.hint
                font.pixelSize: 12
                maximumLineCount: 2
                wrapMode: Text.Wrap
                elide: Text.ElideRight
            }
        }
    }
}
