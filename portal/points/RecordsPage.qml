import QtQuick
import portal

Page {
    id: page

    // By kind: what an empty list says, its button, and the hint over a filled one.
    readonly property var words: [["抽奖得好礼，快去抽奖吧～", "", "仅展示实物及现金红包中奖信息，积分中奖请前往【积分明细】查看。若兑换过程中遇到问题，请及时联系客服微信："], ["赚积分兑好礼，快去做任务吧~", "去任务大厅", "若兑换过程中遇到问题，请及时联系客服微信："], [], [], ["暂无红包", "", ""], ["暂无兑换券", "", ""]][logic.kind]
    readonly property bool hintScrolls: logic.kind === 0 // the prizes' is long

    title: logic.title

    component Hint: ServiceHint {
        text: page.words[2]
        onTapped: page.logic.copyService()
    }

    Hint {
        id: hint

        visible: !page.hintScrolls && page.words[2] !== "" && list.view.count > 0
    }

    ListBody {
        id: list

        anchors.fill: parent
        anchors.topMargin: hint.visible ? hint.height : 0
        logic: page.logic
        emptyText: page.words[0]
        action: page.words[1]
        onTapped: page.logic.findSome()
        header: Column {
            visible: list.view.count > 0 // its height stays, else the rows would come to lie over it
            width: page.width
            bottomPadding: 12

            Hint {
                visible: page.hintScrolls
            }
        }

        delegate: RecordCard {
            required property int index

            row: index
            logic: page.logic
        }
    }
}
