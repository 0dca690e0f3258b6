import QtQuick
import portal

Item {
    id: view

    visible: App.toast.shown

    Rectangle {
        anchors.centerIn: App.toast.centred ? parent : undefined
        anchors.horizontalCenter: App.toast.centred ? undefined : parent.horizontalCenter
        anchors.bottom: App.toast.centred ? undefined : parent.bottom
        anchors.bottomMargin: 60
        width: text.width + 32
        height: text.height + 20
        radius: 8
        color: Theme.dark ? "#f04a4642" : "#e0262626" // a dark page lies under it, too

        AppText {
            id: text

            objectName: "toast"
            anchors.centerIn: parent
            width: Math.min(implicitWidth, view.width - 96)
            wrapMode: Text.Wrap
            horizontalAlignment: Text.AlignHCenter
            text: App.toast.text
            color: "#ffffff"
            font.pixelSize: 14
        }
    }
}
