import QtQuick
import portal

Rectangle {
    id: page

    required property var logic
    readonly property int current: logic.current

    color: Theme.page

    Item {
        id: stacks

        anchors.fill: parent
        anchors.bottomMargin: bar.height

        Repeater {
            model: page.logic.icons.length

            PageStack {
                id: stack

                required property int index
                readonly property bool chosen: index === page.current
                property bool complete: false
                readonly property bool needed: complete && chosen // only a tab that was looked at has a page, which stays

                width: stacks.width
                height: stacks.height
                visible: chosen
                onNeededChanged: {
                    if (needed)
                        page.logic.fill(index, stack);
                }
                Component.onCompleted: complete = true
            }
        }
    }

    Rectangle { // the bar's shadow
        anchors.bottom: bar.top
        width: parent.width
        height: 6
        gradient: Gradient {
            GradientStop {
                position: 0
                color: "#00000000"
            }
            GradientStop {
                position: 1
                color: Theme.dark ? "#40000000" : "#10000000"
            }
        }
    }

    PictureBox {
        id: bar

        anchors.bottom: parent.bottom
        width: parent.width
        height: Theme.dark ? 70 : 56
        name: "main_bottom_bg"

        Row {
            id: items

            readonly property real itemWidth: Math.max(50, Math.min(80, bar.width / Math.max(1, page.logic.icons.length)))

            anchors.horizontalCenter: parent.horizontalCenter
            height: parent.height
            spacing: (bar.width - itemWidth * page.logic.icons.length) / (page.logic.icons.length + 1)

            Repeater {
                model: page.logic.icons

                IconButton {
                    id: item

                    required property int index
                    required property string modelData
                    readonly property bool chosen: index === page.current

                    objectName: modelData
                    width: items.itemWidth
                    height: items.height
                    fit: "contain"
                    name: chosen ? modelData + "_selected" : modelData
                    format: chosen ? "webp" : "png"
                    onTapped: page.logic.tap(index)
                    onDoubleTapped: page.logic.doubleTap(index)
                }
            }
        }
    }
}
