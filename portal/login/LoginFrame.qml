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
    property Item button: null // that the enter key presses
    default property alias content: form.data
    property alias foot: footer.data

    signal actionTapped

    color: Theme.loginPage
    Keys.onReturnPressed: submit()
    Keys.onEnterPressed: submit()

    function submit() {
        if (button && button.enabled)
            button.tapped();
    }

    Image { // comes while the page moves in
        anchors.fill: parent
        asynchronous: true
        source: Skin.url("login/background", "png", Theme.dark)
        sourceSize: Qt.size(page.width, page.height)
        fillMode: Image.PreserveAspectCrop
    }

    LoginTopBar {
        id: bar

        width: parent.width
        onIconTapped: page.logic.close()
        onActionTapped: page.actionTapped()
    }

    LoginBody {
        id: body

        objectName: "body"

        Column {
            id: form

            x: 16
            y: page.height * 0.02
            width: parent.width - 32
            spacing: 20

            LoginTitle {
                id: head

                bottomPadding: 12
            }
        }

        Item {
            id: footer

            x: 16
            width: parent.width - 32
            height: childrenRect.height
            y: Math.max(form.y + form.height + 24, page.height - bar.height - height - 36)
        }
    }

    Loader {
        anchors.fill: parent
        active: page.loading
        sourceComponent: LoadingOverlay {
            text: "请稍后..."
        }
    }
}
