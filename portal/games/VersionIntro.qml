// What a version is like, in its makers' words and pictures.
import QtQuick
import portal

Flickable {
    id: view

    required property var logic
    readonly property var detail: logic.detail

    contentHeight: content.height + 24
    boundsBehavior: Flickable.StopAtBounds

    component Heading: Item {
        property string icon
        property string text
        property string note: ""

        width: parent ? parent.width : 0
        height: 34

        SkinImage {
            id: sign

            anchors.verticalCenter: parent.verticalCenter
            width: 20
            height: 20
            name: parent.icon
        }

        AppText {
            anchors.left: sign.right
            anchors.leftMargin: 6
            anchors.verticalCenter: parent.verticalCenter
            text: parent.text
            color: Theme.title
            font.pixelSize: 16
            font.bold: true
        }

        AppText {
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            width: Math.min(implicitWidth, parent.width - 110)
            text: parent.note
            color: Theme.hint
            font.pixelSize: 12
            elide: Text.ElideRight
        }
    }

    Column {
        id: content

        x: 16
        y: 8
        width: view.width - 32
        spacing: 10

        Column {
            visible: (view.detail.versionIntroduce || "") !== ""
            width: parent.width
            spacing: 10

            Heading {
                icon: "profile_detail"
                text: "游戏介绍"
                note: "上架时间 " + (view.detail.shelfTime || "")
            }

            ListView { // the next picture peeks in
                id: pictures

                objectName: "screenshots"
                visible: count > 0
                x: -16
                width: view.width
                height: (width - 22) / 16 * 9 * (width - 22) / width
                orientation: ListView.Horizontal
                snapMode: ListView.SnapOneItem
                highlightRangeMode: ListView.StrictlyEnforceRange
                preferredHighlightBegin: 11
                preferredHighlightEnd: width - 11
                boundsBehavior: Flickable.StopAtBounds
                model: view.logic.screenshots

                delegate: Item {
                    required property string modelData

                    width: pictures.width - 22
                    height: pictures.height

                    NetImage {
                        x: 5.5
                        width: parent.width - 11
                        height: parent.height
                        radius: 8
                        url: modelData
                    }
                }
            }

            AppText {
                width: parent.width
                text: view.detail.versionIntroduce || ""
                lines: 1.6
                wrapMode: Text.Wrap
            }

            Rectangle {
                width: parent.width
                height: 1
                color: Theme.divider
            }
        }

        Column {
            visible: view.logic.strategy !== ""
            width: parent.width
            spacing: 10

            Heading {
                icon: "game_raiders"
                text: "游戏详情"
            }

            Text {
                objectName: "strategy"
                width: parent.width
                text: view.logic.strategy
                textFormat: Text.RichText
                color: Theme.text
                font.pixelSize: 14
                wrapMode: Text.Wrap
            }
        }
    }
}
