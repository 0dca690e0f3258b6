// The colours of the app by role, light and dark. `color: Theme.card` follows the mode by itself.
pragma Singleton
import QtQuick
import portal

QtObject {
    readonly property bool dark: Skin.dark
    readonly property color page: dark ? "#141414" : "#F4F1EA"
    readonly property color text: dark ? "#EBD9CB" : "#333333"
}
