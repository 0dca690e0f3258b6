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
    property alias classicHeader: refresher.classic
    property bool classicFooter: true
    property bool pullDown: true
    property bool pullUp: true

    clip: true

    Connections {
        function onPullWanted() {
            view.positionViewAtBeginning();
            refresher.engaged = true;
            list.logic.refresh();
        }

        target: list.logic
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
                classic: list.classicFooter
            }
        }
    }

    Refresher {
        id: refresher

        pullDown: list.pullDown
        pullUp: list.pullUp
        logic: list.logic
        view: view
        completedText: list.completedText
        readyHint: list.readyHint
    }
}
