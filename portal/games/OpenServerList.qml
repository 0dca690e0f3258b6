// One list of the calendar, under a band that says when its topmost server opens.
import QtQuick
import portal

Item {
    id: page

    required property var logic

    PictureBox {
        id: band

        readonly property int row: Math.max(0, Math.floor((list.view.contentY - list.view.originY) / 74))
        readonly property string time: list.view.count > 0 ? page.logic.openTimeText(row) : ""
        property string caption // of the last row that had one

        onTimeChanged: {
            if (time !== "")
                caption = time;
        }
        width: parent.width
        height: caption !== "" ? 28 : 0
        visible: height > 0
        name: "agent_list_time_bg"

        AppText {
            objectName: "openTime"
            anchors.centerIn: parent
            text: band.caption
            color: Theme.dark ? "#ECCB86" : "#8F5A24"
        }
    }

    RefreshList {
        id: list

        anchors.fill: parent
        anchors.topMargin: band.height
        logic: page.logic
        classicHeader: false
        completedText: "区服信息已更新"
        readyHint: "更多推荐版本，请点击搜索框"
        view.reuseItems: true

        delegate: GameCardView {
            width: ListView.view ? ListView.view.width : 0
            logic: page.logic
        }
    }

    EmptyView {
        readonly property bool failed: page.logic.status === PageLogic.Error

        visible: failed || page.logic.status === PageLogic.Empty
        anchors.centerIn: parent
        text: failed ? "加载失败，请检查网络是否正常~" : "暂时没有开服信息"
        action: failed ? "重新加载" : ""
        onTapped: page.logic.refresh()
    }

    LoadingOverlay {
        loading: page.logic.status === PageLogic.Loading
        blocking: false
    }

    BackToTop {
        view: list.view
        logic: page.logic
    }

    Connections {
        function onToTop() {
            list.view.positionViewAtBeginning();
        }

        target: page.logic
    }
}
