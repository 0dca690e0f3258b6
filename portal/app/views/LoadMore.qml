// The end of a list that loads page by page.
import QtQuick
import portal

Item {
    id: footer

    required property var logic // a ListLogic
    property string endText: "已显示全部"
    property bool classic: true // always says something; otherwise only while loading and at the end
    property color textColor: Theme.hint

    readonly property int state: logic.footer
    readonly property bool loading: state === ListLogic.MoreLoading

    width: ListView.view ? ListView.view.width : parent ? parent.width : 0
    height: 60

    AppText {
        objectName: "footerText"
        anchors.centerIn: parent
        visible: footer.classic || footer.state === ListLogic.NoMore
        color: footer.textColor
        font.pixelSize: 12
        text: footer.loading ? "加载中..." : footer.state === ListLogic.MoreFailed ? "加载失败" : footer.endText
    }

    Spinner {
        anchors.horizontalCenter: parent.horizontalCenter
        y: 8
        width: 20
        height: 20
        visible: !footer.classic && footer.loading
    }
}
