// Why a game shall no longer be shown. An arrow points at its card.
import QtQuick
import portal

MouseArea {
    id: popup

    required property var logic

    width: parent ? parent.width : 0
    height: parent ? parent.height : 0
    onClicked: logic.close()

    Rectangle {
        anchors.fill: parent
        color: "#42000000"
    }

    Item {
        id: bubble

        x: (parent.width - width) / 2
        y: popup.logic.above ? popup.logic.top - height + 12 : popup.logic.top + 40
        width: App.dialogWidth(popup.width, popup.height)
        height: panel.height + 34

        Rectangle { // the arrow is a corner of it
            anchors.horizontalCenter: parent.horizontalCenter
            y: popup.logic.above ? panel.height - 8 : 26
            width: 14
            height: 14
            rotation: 45
            color: panel.color
        }

        Rectangle {
            id: panel

            y: popup.logic.above ? 0 : 34
            width: parent.width
            height: 138
            radius: 8
            color: Theme.dark ? "#3A3737" : "#FFFFFF"

            MouseArea {
                anchors.fill: parent
            }

            Row {
                x: 16
                y: 14

                AppText {
                    id: head

                    text: "反馈"
                    color: Theme.dark ? "#FFFFFF" : "#333333"
                }

                AppText {
                    anchors.baseline: head.baseline
                    text: "（反馈后7天内不再推荐该游戏）"
                    color: "#979797"
                    font.pixelSize: 12
                }
            }

            Grid {
                x: 16
                y: 42
                columns: 2
                spacing: 8

                Repeater {
                    model: ["不感兴趣", "游戏质量差", "客服服务差", "投诉"]

                    Rectangle {
                        id: reason

                        required property int index
                        required property string modelData

                        width: (panel.width - 40) / 2
                        height: 36
                        radius: 4
                        color: Theme.dark ? "#434040" : "#F0F0F0"

                        AppText {
                            anchors.centerIn: parent
                            text: reason.modelData
                            color: Theme.dark ? "#F0F0F0" : "#404040"
                            font.pixelSize: 12
                        }

                        TapArea {
                            objectName: "reason" + (reason.index + 1)
                            onTapped: popup.logic.choose(reason.index + 1)
                        }
                    }
                }
            }
        }

        Rectangle { // marks the card
            id: dot

            property real ring: 14

            anchors.horizontalCenter: parent.horizontalCenter
            y: (popup.logic.above ? panel.height + 21 : 13) - ring / 2
            width: ring
            height: ring
            radius: ring / 2
            color: Theme.dark ? "#68F8ED00" : "#68FFFFFF"

            SequentialAnimation on ring {
                loops: Animation.Infinite

                NumberAnimation {
                    to: 18
                    duration: 800
                }

                NumberAnimation {
                    to: 14
                    duration: 800
                }
            }

            Rectangle {
                anchors.centerIn: parent
                width: 9
                height: 9
                radius: 4.5
                color: Theme.dark ? "#F8ED00" : "#FFFFFF"
            }
        }
    }
}
