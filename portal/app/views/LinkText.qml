// A text with a part that can be tapped: an address with a word to copy it, or a word that leads somewhere.
import QtQuick
import portal

AppText {
    id: view

    property string words
    property string link
    property bool copies: true // "复制" after it; otherwise the link itself leads there
    property bool linkTaps: !copies // the link itself can be tapped
    property color tapColor: Theme.price

    readonly property int at: link === "" ? -1 : words.indexOf(link)

    signal tapped

    function markup() {
        const shown = App.styled([[link, copies ? color.toString() : ""]]);
        const address = linkTaps ? "<a href=\"link\">" + shown + "</a>" : "<u>" + shown + "</u>";
        const part = address + (copies ? "<a href=\"copy\"> 复制 </a>" : "");
        return App.styled([[words.substring(0, at)]]) + part + App.styled([[words.substring(at + link.length)]]);
    }

    text: at < 0 ? words : markup()
    textFormat: at < 0 ? Text.PlainText : Text.StyledText
    linkColor: tapColor
    wrapMode: Text.Wrap
    onLinkActivated: tapped()
}
