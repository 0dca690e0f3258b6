import QtQuick
import portal

Page {
    id: page

    title: logic.past ? "历史充值券" : "游戏充值券"
    trailing: TextButton {
        objectName: "past"
        visible: !page.logic.past
        text: "历史充值券"
        color: Theme.hint
        font.pixelSize: 12
        onTapped: page.logic.openHistory()
    }

    ListBody {
        anchors.fill: parent
        logic: page.logic
        emptyText: "暂无充值券"
        action: page.logic.past ? "" : "去任务大厅"
        onTapped: page.logic.findSome()
        header: Item {
            width: 1
            height: 12
        }

        delegate: CouponCard {
            required property int index

            name: "use" + index
            onTapped: page.logic.use(index)
        }
    }
}
