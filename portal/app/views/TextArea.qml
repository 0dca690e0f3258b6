// Several lines of typed text, at most `limit` characters, which scroll in their box.
import QtQuick
import portal

Item {
    id: area

    property string hint
    property int limit: 500
    property alias text: input.text
    readonly property int length: input.text.replace(/[\uD800-\uDBFF][\uDC00-\uDFFF]/g, "_").length // an emoji is one, as for the limit

    signal full // more was typed than there is room for

    Flickable {
        id: scroll

        anchors.fill: parent
        contentHeight: Math.max(height, input.contentHeight + 8)
        clip: true
        boundsBehavior: Flickable.StopAtBounds

        TextEdit {
            id: input

            objectName: area.objectName + "Text"
            width: scroll.width
            height: scroll.contentHeight
            textFormat: TextEdit.PlainText
            wrapMode: TextEdit.Wrap
            selectByMouse: true
            color: Theme.text
            selectionColor: Theme.goldBottom
            selectedTextColor: Theme.goldText
            font.pixelSize: 14
            onTextChanged: {
                const kept = App.firstCharacters(text, area.limit);
                if (kept === text || inputMethodComposing)
                    return;
                const at = cursorPosition;
                text = kept;
                cursorPosition = Math.min(at, length);
                area.full();
            }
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
        width: parent.width
        text: area.hint
        color: Theme.hint
        wrapMode: Text.Wrap
    }
}
