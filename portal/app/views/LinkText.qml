// A text with a part that can be tapped: an address with a word to copy it, or a word that leads somewhere.
import QtQuick
import portal

AppText {
    id: view

    property string words
    property string link
    property bool copies: true // "复制" after it; otherwise the link itself leads there
    property color tapColor: Theme.price

    signal tapped

    function markup() {
        const at = link === "" ? -1 : words.indexOf(link);
        if (at < 0)
            return App.styled([[words]]);
        const shown = App.styled([[link]]);
        const part = copies ? "<u>" + shown + "</u><a href=\"copy\"> 复制 </a>" : "<a href=\"open\">" + shown + "</a>";
        return App.styled([[words.substring(0, at)]]) + part + App.styled([[words.substring(at + link.length)]]);
    }

    text: markup()
    textFormat: Text.StyledText
    linkColor: tapColor
    wrapMode: Text.Wrap
    onLinkActivated: tapped()
}
