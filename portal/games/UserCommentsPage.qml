// The user's comments on versions, and those that he liked.
import QtQuick
import portal

Rectangle {
    id: page

    required property var logic

    color: Theme.page

    ProfileHeaderBar {
        id: bar

        width: parent.width
        logic: page.logic
    }

    Rectangle {
        y: bar.height
        width: parent.width
        height: parent.height - y
        radius: 8
        color: Theme.card

        Row {
            id: tabs

            x: 12
            height: 56
            spacing: 2

            Repeater {
                model: ["评价", "赞过"]

                Item {
                    id: tab

                    required property int index
                    required property string modelData
                    readonly property bool chosen: index === lists.currentIndex

                    width: 64
                    height: 46

                    AppText {
                        anchors.horizontalCenter: parent.horizontalCenter
                        y: 16
                        text: tab.modelData
                        color: tab.chosen ? Theme.title : "#979797"
                        font.pixelSize: 16
                        font.bold: tab.chosen
                    }

                    Rectangle {
                        visible: tab.chosen
                        anchors.horizontalCenter: parent.horizontalCenter
                        anchors.bottom: parent.bottom
                        width: 20
                        height: 4
                        radius: 2
                        color: "#FCA000"
                    }

                    TapArea {
                        objectName: tab.modelData
                        onTapped: lists.show(tab.index)
                    }
                }
            }
        }

        Rectangle {
            y: 56
            width: parent.width
            height: 1
            color: Theme.divider
        }

        TabPages {
            id: lists

            y: 57
            width: parent.width
            height: parent.height - y
            pages: page.logic.lists

            delegate: Item {
                id: side

                required property var modelData

                width: lists.width
                height: lists.height

                RefreshList {
                    id: list

                    anchors.fill: parent
                    logic: side.modelData

                    delegate: CommentItem {
                        required property int index
                        required property var model

                        width: list.width
                        comment: model
                        row: index
                        logic: list.logic
                        showsVersion: true
                        showsDivider: index < list.view.count - 1
                    }
                }

                Spinner {
                    anchors.centerIn: parent
                    width: 30
                    height: 30
                    visible: side.modelData.status === PageLogic.Loading
                }

                EmptyView {
                    readonly property bool failed: side.modelData.status === PageLogic.Error

                    visible: failed || side.modelData.status === PageLogic.Empty
                    anchors.horizontalCenter: parent.horizontalCenter
                    y: 120
                    text: failed ? "加载失败，请检查网络是否正常~" : "暂无内容"
                    action: failed ? "重新加载" : side.modelData.likedOnes ? "" : "去评价版本"
                    onTapped: failed ? side.modelData.reload() : side.modelData.findVersion()
                }
            }
        }
    }
}
