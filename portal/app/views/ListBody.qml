// A list in a part of a page, with what shows while it loads, when it is empty, and after a failure. It can be pulled in
// each of these states.
import QtQuick
import portal

Item {
    id: body

    required property var logic // a ListLogic
    property alias delegate: list.delegate
    property alias header: list.header
    property alias spacing: list.spacing
    property alias endText: list.endText
    property alias completedText: list.completedText
    property alias classicHeader: list.classicHeader
    property alias view: list.view
    property string emptyText: "暂无数据"
    property string action // of the button when it is empty; "": none
    readonly property bool failed: logic.status === PageLogic.Error

    signal tapped

    RefreshList {
        id: list

        anchors.fill: parent
        logic: body.logic
        endText: "没有更多啦~"
    }

    Spinner {
        anchors.centerIn: parent
        width: 30
        height: 30
        visible: body.logic.status === PageLogic.Loading && list.view.count === 0
    }

    EmptyView {
        anchors.horizontalCenter: parent.horizontalCenter
        y: 120
        visible: list.view.count === 0 && (body.failed || body.logic.status === PageLogic.Empty)
        text: body.failed ? "加载失败，请检查网络是否正常~" : body.emptyText
        action: body.failed ? "重新加载" : body.action
        onTapped: body.failed ? body.logic.refresh() : body.tapped()
    }
}
