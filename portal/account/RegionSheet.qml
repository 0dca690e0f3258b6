import QtQuick
import portal

Sheet {
    id: sheet

    readonly property color gold: "#FCA000"

    implicitHeight: 440

    TextButton {
        parent: sheet
        objectName: "cancel"
        x: 12
        y: 10
        text: "取消"
        font.pixelSize: 16
        onTapped: sheet.logic.close()
    }

    GoldButton {
        parent: sheet
        objectName: "confirm"
        anchors.right: parent.right
        anchors.rightMargin: 20
        y: 16
        width: 52
        height: 28
        radius: 4
        fontSize: 15
        text: "确定"
        onTapped: sheet.logic.confirm()
    }

    AppText {
        y: 36
        x: 4
        text: "请选择所在地区"
        color: Theme.title
        font.pixelSize: 18
    }

    Row {
        x: 4
        y: 76
        spacing: 12

        Repeater {
            model: sheet.logic.countries

            LabelChip {
                required property int index
                required property string modelData
                readonly property bool chosen: index === sheet.logic.country

                objectName: "country" + index
                text: modelData
                textColor: chosen ? (Theme.dark ? sheet.gold : Theme.link) : Theme.hint
                border.color: chosen ? sheet.gold : "transparent"
                color: Theme.sunken

                TapArea {
                    onTapped: sheet.logic.country = parent.index
                }
            }
        }
    }

    Row {
        y: 122
        width: parent.width
        visible: sheet.logic.country === 0

        Wheel {
            objectName: "provinces"
            width: parent.width / 2
            names: sheet.logic.provinces
            start: sheet.logic.province
            onTurned: index => sheet.logic.turnProvince(index)
        }

        Wheel {
            objectName: "cities"
            width: parent.width / 2
            names: sheet.logic.cities
            start: sheet.logic.city
            onTurned: index => sheet.logic.turnCity(index)
        }
    }

    // The row in the middle counts.
    component Wheel: Item {
        id: column

        property var names
        property int start

        signal turned(int index)

        height: 245
        onNamesChanged: list.positionAt(0)

        Repeater {
            model: 2

            Rectangle {
                required property int index

                x: 12
                y: 105 + index * 35
                width: column.width - 24
                height: 1
                color: Theme.border
            }
        }

        ListView {
            id: list

            function positionAt(index) {
                currentIndex = index;
                positionViewAtIndex(index, ListView.Center);
            }

            anchors.fill: parent
            clip: true
            model: column.names
            snapMode: ListView.SnapToItem
            highlightRangeMode: ListView.StrictlyEnforceRange
            preferredHighlightBegin: 105
            preferredHighlightEnd: 140
            highlightMoveDuration: 150
            onCurrentIndexChanged: {
                if (moving)
                    column.turned(currentIndex);
            }
            Component.onCompleted: positionAt(column.start)

            delegate: AppText {
                required property int index
                required property string modelData

                width: column.width
                height: 35
                leftPadding: 8
                rightPadding: 8
                horizontalAlignment: Text.AlignHCenter
                verticalAlignment: Text.AlignVCenter
                text: modelData
                color: Theme.title
                opacity: Math.max(0.2, 1 - Math.abs(index - list.currentIndex) * 0.28)
                font.pixelSize: 15
                elide: Text.ElideRight

                MouseArea { // quick taps turn it on and on, though each hits another name
                    anchors.fill: parent
                    onClicked: {
                        list.currentIndex = parent.index;
                        column.turned(parent.index);
                    }
                }
            }
        }
    }
}
