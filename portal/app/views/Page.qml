// The frame of a page: background, title bar, and the content below it.
import QtQuick
import portal

Rectangle {
    id: page

    required property var logic
    property string title
    property alias bar: bar
    property alias trailing: bar.trailing
    default property alias content: body.data
    property bool loading: false
    property alias loadingText: cover.text

    color: Theme.page

    TitleBar {
        id: bar

        z: 1
        width: parent.width
        logic: page.logic
        title: page.title
    }

    Item {
        id: body

        anchors.fill: parent
        anchors.topMargin: bar.height
        clip: true // what scrolls ends at the bar
    }

    LoadingOverlay {
        id: cover

        anchors.topMargin: bar.height
        loading: page.loading
    }
}
