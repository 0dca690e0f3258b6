// Notices that roll by, one line at a time.
import QtQuick
import portal

Pager {
    id: ticker

    property color color: Theme.ticker
    property real fontSize: 13
    property int align: Text.AlignLeft
    property int lines: 1

    vertical: true
    swipes: false
    duration: 300
    implicitHeight: 24

    delegate: AppText {
        required property string modelData

        width: ticker.width
        height: ticker.height
        text: modelData
        color: ticker.color
        font.pixelSize: ticker.fontSize
        verticalAlignment: Text.AlignVCenter
        horizontalAlignment: ticker.align
        wrapMode: ticker.lines > 1 ? Text.Wrap : Text.NoWrap
        maximumLineCount: ticker.lines
        elide: Text.ElideRight
    }
}
