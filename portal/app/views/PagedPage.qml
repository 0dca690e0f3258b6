// A page that is one list: loading cover, empty and failed views, refresh and more. Give it a title and a delegate.
import QtQuick
import portal

Page {
    id: page

    property alias delegate: list.delegate
    property alias header: list.header
    property alias spacing: list.spacing
    property alias endText: list.endText
    property alias list: list
    property string emptyText: "暂无数据"

    loading: logic.status === PageLogic.Loading

    RefreshList {
        id: list

        anchors.fill: parent
        logic: page.logic
    }

    EmptyView {
        readonly property bool failed: page.logic.status === PageLogic.Error

        visible: failed || page.logic.status === PageLogic.Empty
        anchors.centerIn: parent
        anchors.verticalCenterOffset: -45
        text: failed ? "加载失败，请检查网络是否正常~" : page.emptyText
        action: failed ? "重新加载" : ""
        onTapped: page.logic.refresh()
    }
}
