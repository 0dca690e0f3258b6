// Plain text: what comes from outside is never read as markup.
import QtQuick
import portal

Text {
    property real lines: 0 // height of a line in font sizes; 0 for the font's own

    lineHeightMode: lines > 0 ? Text.FixedHeight : Text.ProportionalHeight
    lineHeight: lines > 0 ? lines * font.pixelSize : 1
    textFormat: Text.PlainText
    color: Theme.text
    font.pixelSize: 14
}
