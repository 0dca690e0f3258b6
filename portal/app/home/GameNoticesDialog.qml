// The group's news: one tab for each, and the chosen one below.
import QtQuick
import portal

Item {
    id: dialog

    required property var logic
    readonly property var notice: logic.notice

    width: parent ? parent.width * 0.93 : 360
    height: tabs.height + sheet.height

    component Line: Row {
        property string title
        property string text

        width: parent ? parent.width : 0
        spacing: 6

        Rectangle {
            y: 7
            width: 6
            height: 6
            radius: 3
            color: "#B97A0A"
        }

        AppText {
            id: head

            text: parent.title
            color: "#8A5A14"
            font.bold: true
        }

        AppText {
            width: parent.width - head.width - 18
            text: parent.text
            color: "#4A3212"
            maximumLineCount: 2
            wrapMode: Text.Wrap
            elide: Text.ElideRight
        }
    }

    ListView {
        id: tabs

        width: parent.width
        height: 44
        orientation: ListView.Horizontal
        boundsBehavior: Flickable.StopAtBounds
        clip: true
        model: dialog.logic.notices

        delegate: Item {
            id: tab

            required property int index
            required property string picture
            required property bool unread

            width: dialog.width / 4
            height: tabs.height

            SkinImage {
                anchors.fill: parent
                anchors.rightMargin: 3
                name: "notice/" + tab.picture + (tab.index === dialog.logic.selected ? "_selected" : "")
            }

            SkinImage {
                objectName: "unread" + tab.index
                visible: tab.unread
                anchors.right: parent.right
                width: 24
                height: 14
                name: "notice/new"
            }

            TapArea {
                objectName: "notice" + tab.index
                onTapped: {
                    dialog.logic.select(tab.index);
                    words.contentY = 0;
                }
            }
        }
    }

    PictureBox {
        id: sheet

        y: tabs.height
        width: parent.width
        height: Math.min(width / 702 * 888, dialog.parent ? dialog.parent.height * 0.75 : 480)
        name: "notice/background"

        Column {
            id: facts

            x: 20
            y: 22
            width: parent.width - 40
            spacing: 8

            Line {
                title: dialog.notice.title
                text: dialog.notice.name
            }

            Line {
                title: dialog.notice.caption
                text: dialog.notice.time
            }
        }

        Flickable {
            id: words

            x: 20
            anchors.top: facts.bottom
            anchors.topMargin: 14
            anchors.bottom: confirm.top
            anchors.bottomMargin: 10
            width: parent.width - 40
            contentHeight: body.implicitHeight + 16
            boundsBehavior: Flickable.StopAtBounds
            clip: true

            Text {
                id: body

                objectName: "noticeText"
                width: parent.width
                text: dialog.notice.text
                textFormat: dialog.notice.isHtml ? Text.RichText : Text.PlainText
                color: "#4A3212"
                font.pixelSize: 14
                lineHeight: 1.3
                wrapMode: Text.Wrap
            }
        }

        Rectangle { // more to read below
            visible: !words.atYEnd
            anchors.bottom: words.bottom
            x: words.x
            width: words.width
            height: 24
            gradient: Gradient {
                GradientStop {
                    position: 0
                    color: "#00FFF8E8"
                }
                GradientStop {
                    position: 1
                    color: "#FFF8E8"
                }
            }
        }

        IconButton {
            id: confirm

            objectName: "main"
            anchors.horizontalCenter: parent.horizontalCenter
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 18
            width: 160
            height: 44
            name: "notice/confirm"
            onTapped: dialog.logic.close()
        }
    }
}
