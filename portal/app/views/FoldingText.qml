// A long text, folded to a few lines until its link is tapped. It doesn't fold again.
import QtQuick
import portal

Item {
    id: view

    property string text
    property int lines: 3
    property string link: "全文"
    property bool expanded: false
    property alias color: shown.color
    property alias font: shown.font
    readonly property real lineHeight: 24
    readonly property var fold: App.fold(text, shown.font, width, lines, link)
    readonly property bool folded: !expanded && fold.cut

    signal unfolded

    implicitHeight: shown.height

    AppText {
        id: shown

        width: parent.width
        text: view.folded ? view.fold.text : view.text
        lineHeightMode: Text.FixedHeight
        lineHeight: view.lineHeight
        wrapMode: Text.Wrap
    }

    AppText {
        objectName: view.objectName + "Link"
        visible: view.folded
        x: view.fold.end
        y: (view.lines - 1) * view.lineHeight
        height: view.lineHeight
        text: view.link
        color: "#FCA000"
        font: shown.font
        lineHeightMode: Text.FixedHeight
        lineHeight: view.lineHeight

        TapArea {
            anchors.margins: -6
            onTapped: {
                view.expanded = true;
                view.unfolded();
            }
        }
    }
}
