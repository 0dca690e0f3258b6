// The frame of the login pages: a bar with an icon and a link, a title, the form below it, and what stands at the bottom.
import QtQuick
import portal

Rectangle {
    id: page

    required property var logic
    property alias icon: bar.icon
    property alias action: bar.action
    property alias title: head.title
    property alias subtitle: head.subtitle
    property bool loading: false
    default property Component form // a LoginForm; it is built once the page is on its way in
    property alias foot: footer.data

    signal actionTapped

    color: Theme.loginPage
    Keys.onReturnPressed: submit()
    Keys.onEnterPressed: submit()

    function submit() {
        const button = body.form ? body.form.button : null; // the enter key presses it
        if (button && button.enabled)
            button.tapped();
    }

    NextFrame {
        id: frame
    }

    Image { // comes while the page moves in
        anchors.fill: parent
        asynchronous: true
        source: frame.passed ? Skin.url("login/background", "png", Theme.dark) : ""
        sourceSize: Qt.size(page.width, page.height)
        fillMode: Image.PreserveAspectCrop
    }

    LoginTopBar {
        id: bar

        width: parent.width
        onIconTapped: page.logic.close()
        onActionTapped: {
            if (!page.loading)
                page.actionTapped();
        }
    }

    LoginBody {
        id: body

        readonly property Item form: fields.item

        objectName: "body"

        Column {
            id: column

            x: 16
            y: page.height * 0.02
            width: parent.width - 32
            spacing: 20

            LoginTitle {
                id: head

                bottomPadding: 12
            }

            Loader {
                id: fields

                width: parent.width
                active: frame.passed
                sourceComponent: page.form
            }
        }

        Item {
            id: footer

            x: 16
            width: parent.width - 32
            height: childrenRect.height
            y: Math.max(column.y + column.height + 24, page.height - bar.height - height - 36)
        }
    }

    Loader {
        anchors.fill: parent
        anchors.topMargin: bar.height // whose icon leads away at any time
        active: page.loading
        sourceComponent: LoadingOverlay {
            text: "请稍后..."
        }
    }
}
