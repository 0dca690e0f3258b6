// Versions in one of three orders. The same list serves all three.
import QtQuick
import portal

Item {
    id: hall

    required property var logic
    property bool swipes: false

    SegmentTabs {
        id: tabs

        anchors.horizontalCenter: parent.horizontalCenter
        y: 6
        labels: ["推荐", "今日开区", "最近上架"]
        selected: hall.logic.order
        onChosen: index => hall.logic.order = index
    }

    Rectangle {
        y: tabs.height + 9
        width: parent.width
        height: 1
        color: Theme.divider
    }

    RefreshList {
        id: list

        anchors.fill: parent
        anchors.topMargin: tabs.height + 10
        logic: hall.logic
        classicHeader: false

        delegate: VersionCardView {
            width: ListView.view ? ListView.view.width : 0
            logic: hall.logic
        }
    }

    DragHandler { // a swipe sideways changes the order too
        property real way: 0

        enabled: hall.swipes
        target: null
        yAxis.enabled: false
        onTranslationChanged: way = translation.x
        onActiveChanged: {
            if (active || Math.abs(way) < 60)
                return;
            hall.logic.order = Math.max(0, Math.min(2, hall.logic.order + (way < 0 ? 1 : -1)));
        }
    }

    EmptyView {
        readonly property bool failed: hall.logic.status === PageLogic.Error

        visible: failed || hall.logic.status === PageLogic.Empty
        anchors.centerIn: parent
        text: failed ? "加载失败，请检查网络是否正常~" : "暂时没有版本"
        action: failed ? "重新加载" : ""
        onTapped: hall.logic.refresh()
    }

    LoadingOverlay {
        loading: hall.logic.status === PageLogic.Loading
        blocking: false
    }

    BackToTop {
        view: list.view
        logic: hall.logic
    }
}
