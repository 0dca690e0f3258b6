// A list of rows that is pulled to refresh and loads more at its end. Its controller is a ListLogic.
import QtQuick
import portal

Item {
    id: list

    required property var logic
    property alias delegate: view.delegate
    property alias header: view.header
    property alias spacing: view.spacing
    property alias topInset: refresher.inset
    property alias view: view
    property string endText: "已显示全部"
    property string completedText: "已更新"
    property string readyHint // under "释放即可更新"
    property bool classic: true
    property bool pullDown: true
    property bool pullUp: true

    clip: true

    // As if somebody had pulled it.
    function pull() {
        view.positionViewAtBeginning();
        refresher.engaged = true;
        logic.refresh();
    }

    ListView {
        id: view

        objectName: "list"
        anchors.fill: parent
        model: list.logic.rows
        cacheBuffer: Math.max(0, height)
        footer: list.pullUp && count > 0 ? more : null
        boundsBehavior: list.pullDown ? Flickable.DragOverBounds : Flickable.StopAtBounds

        Component {
            id: more

            LoadMore {
                logic: list.logic
                endText: list.endText
                classic: list.classic
            }
        }
    }

    Refresher {
        id: refresher

        pullDown: list.pullDown
        pullUp: list.pullUp
        logic: list.logic
        view: view
        classic: list.classic
        completedText: list.completedText
        readyHint: list.readyHint
    }
}
