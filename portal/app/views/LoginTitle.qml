// Title and subtitle at the head of the login pages.
import QtQuick
import portal

Column {
    property alias title: title.text
    property alias subtitle: subtitle.text

    spacing: 6

    AppText {
        id: title

        color: Theme.loginTitle
        font.pixelSize: 24
        font.bold: true
    }

    AppText {
        id: subtitle

        color: Theme.loginText
        font.pixelSize: 16
    }
}
