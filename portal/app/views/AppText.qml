// Plain text: what comes from outside is never read as markup.
import QtQuick
import portal

Text {
    textFormat: Text.PlainText
    color: Theme.text
    font.pixelSize: 14
}
