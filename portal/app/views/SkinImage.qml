// A picture of the app by name, from the dark skin where that has it; an address is loaded from the network.
import QtQuick
import portal

Item {
    id: view

    property string name
    property string format: "png"
    property string fit: "fill" // fill, cover, contain, width, height
    property string placeholder: "ad_picture_placeholder"
    readonly property bool fromNet: name === "" || name.startsWith("http")

    implicitWidth: fromNet ? 0 : own.implicitWidth
    implicitHeight: fromNet ? 0 : own.implicitHeight

    Image {
        id: own

        anchors.fill: parent
        visible: !view.fromNet
        source: view.fromNet ? "" : Skin.url(view.name, view.format, Theme.dark)
        sourceSize: view.width > 0 && view.height > 0 ? Qt.size(view.width, view.height) : undefined
        fillMode: view.fit === "cover" ? Image.PreserveAspectCrop : view.fit === "fill" ? Image.Stretch : Image.PreserveAspectFit
        smooth: true
    }

    Loader {
        anchors.fill: parent
        active: view.fromNet
        sourceComponent: NetImage {
            url: view.name
            fit: view.fit
            placeholder: view.placeholder
            error: view.placeholder
        }
    }
}
