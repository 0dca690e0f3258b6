// What a page shows when there is nothing, or when its load failed.
import QtQuick
import portal

Column {
    id: view

    property string text: "暂无数据"
    property string picture: "empty"
    property string action: "" // text of a button under it

    signal tapped

    spacing: 14

    SkinImage {
        anchors.horizontalCenter: parent.horizontalCenter
        width: 96
        height: 96
        name: view.picture
    }

    AppText {
        anchors.horizontalCenter: parent.horizontalCenter
        text: view.text
        color: Theme.hint
    }

    GoldButton {
        anchors.horizontalCenter: parent.horizontalCenter
        visible: view.action !== ""
        width: 128
        height: 36
        fontSize: 14
        objectName: view.action
        text: view.action
        onTapped: view.tapped()
    }
}
