import QtQuick
import portal

Page {
    id: page

    title: "最近在玩"
    bar.showBack: !logic.editing
    trailing: TextButton {
        objectName: "manage"
        visible: page.logic.rows.count > 0
        text: page.logic.editing ? "退出管理" : "管理"
        once: true
        onTapped: page.logic.toggleEditing()
    }

    PlayedGamesView {
        anchors.fill: parent
        logic: page.logic
    }
}
