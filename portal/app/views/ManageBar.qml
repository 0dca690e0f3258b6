// Under a list whose entries are being managed: all or none, and their deletion. The controller has `allSelected`,
// `selectedCount`, toggleSelectAll() and askToDelete().
import QtQuick
import portal

Rectangle {
    id: bar

    required property var logic

    implicitHeight: 70
    color: Theme.bottomBar

    TextButton {
        objectName: "selectAll"
        x: 8
        anchors.verticalCenter: parent.verticalCenter
        text: bar.logic.allSelected ? "取消全选" : "全选"
        color: Theme.textSoft
        once: true
        onTapped: bar.logic.toggleSelectAll()
    }

    GoldButton {
        objectName: "deleteGames"
        anchors.right: parent.right
        anchors.rightMargin: 16
        anchors.verticalCenter: parent.verticalCenter
        width: 109
        height: 40
        colors: ["#E02020"]
        textColor: "#FFFFFF"
        fontSize: 14
        text: "删除(" + bar.logic.selectedCount + ")"
        onTapped: bar.logic.askToDelete()
    }
}
