import QtQuick
import portal

Sheet {
    title: "兑换确认"
    drags: true

    Column {
        width: parent.width
        spacing: 16

        AppText {
            width: parent.width
            text: "需要消耗 300 积分，兑换后不可退回。"
            color: Theme.textSoft
            wrapMode: Text.Wrap
        }

        GoldButton {
            width: parent.width
            text: "确认兑换"
            onTapped: logic.close()
        }
    }
}
