// Stars and words for a version.
import QtQuick
import portal

Rectangle {
    id: page

    required property var logic

    color: Theme.dark ? "#0D0D0D" : "#FFFEFC"

    Item {
        id: bar

        y: 30
        width: parent.width
        height: 62

        TextButton {
            objectName: "cancel"
            x: 8
            anchors.verticalCenter: parent.verticalCenter
            text: "取消"
            font.pixelSize: 15
            onTapped: page.logic.close()
        }

        AppText {
            anchors.centerIn: parent
            text: "写评价"
            color: Theme.title
            font.pixelSize: 18
        }

        GoldButton {
            readonly property bool ready: page.logic.canSubmit

            objectName: "publish"
            anchors.right: parent.right
            anchors.rightMargin: 16
            anchors.verticalCenter: parent.verticalCenter
            width: 52
            height: 26
            radius: 3
            fontSize: 14
            weight: Font.Normal
            throttle: 2000
            text: "发表"
            colors: !ready ? [Theme.dark ? "#404040" : "#979797"] : Theme.dark ? ["#F8CD30", "#FFAE3F"] : ["#FF6600"]
            textColor: !ready ? (Theme.dark ? "#CCCCCC" : "#FFFFFF") : Theme.dark ? "#2D2D2D" : "#FFFFFF"
            onTapped: page.logic.submit()
        }

        Rectangle {
            anchors.bottom: parent.bottom
            width: parent.width
            height: 1
            color: Theme.divider
        }
    }

    AppText {
        id: caption

        objectName: "caption"
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.top: bar.bottom
        anchors.topMargin: 12
        text: page.logic.caption
        color: Theme.textSoft
    }

    StarPicker {
        id: stars

        anchors.horizontalCenter: parent.horizontalCenter
        anchors.top: caption.bottom
        anchors.topMargin: 20
        score: page.logic.score
        onPicked: score => page.logic.score = score
    }

    Rectangle {
        id: line

        anchors.top: stars.bottom
        anchors.topMargin: 30
        width: parent.width
        height: 1
        color: Theme.divider
    }

    Flickable {
        id: scroll

        anchors.top: line.bottom
        anchors.topMargin: 14
        x: 16
        width: parent.width - 32
        height: 230
        contentHeight: input.contentHeight + 8
        clip: true
        boundsBehavior: Flickable.StopAtBounds

        TextEdit {
            id: input

            objectName: "commentText"
            width: scroll.width
            height: Math.max(contentHeight, 220)
            text: page.logic.text
            textFormat: TextEdit.PlainText
            wrapMode: TextEdit.Wrap
            selectByMouse: true
            focus: true
            color: Theme.text
            selectionColor: Theme.goldBottom
            selectedTextColor: Theme.goldText
            font.pixelSize: 16
            onTextChanged: page.logic.text = text
            onCursorRectangleChanged: {
                if (cursorRectangle.y < scroll.contentY)
                    scroll.contentY = cursorRectangle.y;
                else if (cursorRectangle.y + cursorRectangle.height > scroll.contentY + scroll.height)
                    scroll.contentY = cursorRectangle.y + cursorRectangle.height - scroll.height;
            }
        }
    }

    AppText {
        visible: input.length === 0 && input.preeditText === ""
        anchors.top: scroll.top
        x: 16
        width: parent.width - 32
        text: page.logic.hint
        color: Theme.hint
        font.pixelSize: 16
        lines: 1.4
        wrapMode: Text.Wrap
    }
}
