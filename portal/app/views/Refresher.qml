// Pull to refresh, and more at the end, for any list or grid: lay it into the view's parent, over the view. The controller
// keeps the state.
import QtQuick
import portal

Item {
    id: refresher

    required property var logic // a ListLogic
    required property Flickable view
    property bool pullDown: true
    property bool pullUp: true
    property real inset: 0 // room that the view keeps above its first row
    property bool classic: true // texts beside an arrow; otherwise the hall's picture and its notice strip
    property string completedText: "已更新"
    property string readyHint
    property color textColor: Theme.hint
    property bool engaged: false // from the pull until its result has been shown

    readonly property int state: logic.header
    readonly property bool refreshing: state === ListLogic.Refreshing
    readonly property bool ended: state === ListLogic.Completed || state === ListLogic.Failed
    readonly property bool failed: state === ListLogic.Failed
    readonly property real rest: view.originY - inset // where the view stands at its top
    readonly property real pulled: pullDown ? Math.max(0, rest - view.contentY) : 0
    readonly property real full: classic ? 60 : 127
    readonly property real trigger: classic ? 60 : 80 // how far a pull has to go
    readonly property bool ready: view.dragging && pulled > trigger
    readonly property real held: !engaged ? 0 : refreshing ? full : ended ? (classic ? 60 : 32) : 0

    x: view.x
    y: view.y
    width: view.width
    height: pulled
    clip: true
    visible: pulled > 0 && (engaged || view.dragging) // its connections work all the same
    onStateChanged: {
        if (state === ListLogic.HeaderIdle)
            engaged = false;
    }
    onHeldChanged: {
        view.topMargin = inset + held;
        Qt.callLater(settle);
    }
    onEndedChanged: Qt.callLater(settle)
    onInsetChanged: view.topMargin = inset + held
    Component.onCompleted: view.topMargin = inset

    // New rows put the list at its top; it goes back under the strip until the outcome has been read.
    function settle() {
        if (view.dragging || view.contentY > rest)
            return;
        if (held > pulled)
            view.contentY = rest - held;
        else
            view.returnToBounds();
    }

    Timer { // the hall's strip stays as long as the controller says
        interval: 600
        running: refresher.classic && refresher.engaged && refresher.ended
        onTriggered: refresher.engaged = false
    }

    Connections {
        function onDraggingChanged() {
            if (refresher.view.dragging || refresher.pulled <= refresher.trigger || refresher.refreshing)
                return;
            refresher.engaged = true;
            refresher.logic.refresh();
        }
        function onContentYChanged() {
            const view = refresher.view;
            const left = view.originY + view.contentHeight - view.contentY - view.height;
            if (refresher.pullUp && view.moving && left < 120 && refresher.logic.footer === ListLogic.MoreIdle)
                refresher.logic.loadMore();
        }
        function onMovementEnded() {
            if (refresher.pullUp && refresher.view.atYEnd && refresher.logic.footer === ListLogic.MoreFailed)
                refresher.logic.loadMore();
        }

        target: refresher.view
    }

    Connections { // whoever reads on when other rows come isn't moved to the top
        property real place: 0

        function onModelAboutToBeReset() {
            place = refresher.view.contentY - refresher.view.originY;
        }
        function onCountChanged() {
            const view = refresher.view;
            view.forceLayout(); // else a row that is gone could be tapped until the next frame
            if (place > 0)
                view.contentY = view.originY + Math.min(place, Math.max(0, view.contentHeight - view.height));
            place = 0;
        }

        target: refresher.logic.rows
    }

    Row {
        visible: refresher.classic
        anchors.horizontalCenter: parent.horizontalCenter
        y: parent.height - refresher.full + 20
        height: 20
        spacing: 15

        Item {
            width: 18
            height: 18
            anchors.verticalCenter: parent.verticalCenter

            Spinner {
                anchors.fill: parent
                visible: refresher.refreshing
                color: refresher.textColor
            }

            SkinImage {
                anchors.fill: parent
                visible: !refresher.refreshing
                name: refresher.failed ? "refresh_failed" : refresher.ended ? "refresh_done" : "refresh_pull"
                rotation: refresher.ready ? 180 : 0

                Behavior on rotation {
                    NumberAnimation {
                        duration: 150
                    }
                }
            }
        }

        AppText {
            objectName: "refreshText"
            anchors.verticalCenter: parent.verticalCenter
            color: refresher.textColor
            font.pixelSize: 12
            text: refresher.refreshing ? "刷新中" : refresher.failed ? "刷新失败" : refresher.ended ? "刷新完成" : refresher.ready ? "松开刷新" : "下拉刷新"
        }
    }

    Column {
        visible: !refresher.classic && !refresher.ended
        anchors.horizontalCenter: parent.horizontalCenter
        y: parent.height - refresher.full + 24
        spacing: 11

        SkinImage {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 31.5
            height: 10.5
            name: "qwy_refresh"
            format: "webp"
        }

        AppText {
            anchors.horizontalCenter: parent.horizontalCenter
            horizontalAlignment: Text.AlignHCenter
            color: refresher.textColor
            font.pixelSize: 12
            text: refresher.refreshing ? "加载中···" : !refresher.ready ? "下拉可更新" : refresher.readyHint === "" ? "释放即可更新" : "释放即可更新\n" + refresher.readyHint
        }
    }

    Rectangle {
        visible: !refresher.classic && refresher.ended
        y: parent.height - 32
        width: parent.width
        height: 32
        color: Theme.notice

        AppText {
            anchors.centerIn: parent
            color: "#ffffff"
            font.pixelSize: 12
            text: refresher.failed ? "网络不给力，请稍后尝试" : refresher.completedText
        }
    }
}
