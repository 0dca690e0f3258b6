// The colours of the app by role, light and dark. `color: Theme.card` follows the mode by itself. Pages whose dark look is
// more than a recolouring keep a file of their own beside this one.
pragma Singleton
import QtQuick
import portal

QtObject {
    readonly property bool dark: Skin.dark

    // surfaces
    readonly property color page: dark ? "#141414" : "#F7F5F1"
    readonly property color card: dark ? "#1D1D1D" : "#FFFFFF"
    readonly property color sunken: dark ? "#141414" : "#F4F1EA"
    readonly property color raised: dark ? "#393031" : "#F4F1EA"
    readonly property color chip: dark ? "#3A3330" : "#EAE4D8"
    readonly property color cardWarm: dark ? "#34251C" : "#FFF7EA"
    readonly property color field: dark ? "#3B322B" : "#F4F1EA"
    readonly property color veil: dark ? "#B73A291F" : "#B7FFF3E0"
    readonly property color titleBar: dark ? "#0D0D0D" : "#F7F5F1"
    readonly property color bottomBar: dark ? "#0F0F0F" : "#FFFFFF"
    readonly property color transparent: "#00000000"
    readonly property color scoreBar: dark ? "#2F2622" : "#EDE7DD"

    // lines
    readonly property color divider: dark ? "#333333" : "#E6E1D8"
    readonly property color border: dark ? "#404040" : "#DAD3C7"
    readonly property color rule: dark ? "#2C2C2C" : "#CCCCCC"

    // texts
    readonly property color title: dark ? "#FFFFFF" : "#0D0D0D"
    readonly property color text: dark ? "#EBD9CB" : "#333333"
    readonly property color textSoft: dark ? "#CCCCCC" : "#666666"
    readonly property color hint: dark ? "#979797" : "#85807A"
    readonly property color ticker: dark ? "#FEEABD" : "#8A5A14"
    readonly property color link: dark ? "#FFBF35" : "#9A6200"
    readonly property color price: dark ? "#FFBF35" : "#C24A12"
    readonly property color warning: dark ? "#FF7A66" : "#C8321E"
    readonly property color notice: dark ? "#8A5A14" : "#B0741C"

    // the gold of buttons, and what stands on it
    readonly property color goldTop: dark ? "#F8CD3D" : "#FFD65C"
    readonly property color goldBottom: dark ? "#FFAE3F" : "#FFB347"
    readonly property var gold: [goldTop, goldBottom]
    readonly property color goldText: "#4A2C05"
    readonly property color disabled: dark ? "#989898" : "#DBDBDB"
    readonly property color disabledText: dark ? "#404040" : "#6E6E6E"

    // the login pages, which stand on a picture
    readonly property color loginPage: dark ? "#141414" : "#FFFFFF"
    readonly property color loginTitle: dark ? "#F0F0F0" : "#0D0D0D"
    readonly property color loginText: dark ? "#E8E8E8" : "#404040"
    readonly property color loginHint: dark ? "#979797" : "#777777"
    readonly property color loginLine: dark ? "#333333" : "#E5E5E5"
    readonly property color loginGold: "#FCA000"

    // segments
    readonly property color segmentOn: dark ? "#FCF9E3" : "#0D0D0D"
    readonly property color segmentOff: dark ? "#A99789" : "#404040"

    // dialogs are white cards in both modes
    readonly property color dialog: "#FFFFFF"
    readonly property color dialogTitle: "#333333"
    readonly property color dialogText: "#555555"
    readonly property color dialogLine: "#E5E5E5"
    readonly property color dialogGold: "#B97A0A"
    readonly property color dialogLink: "#767676"
    readonly property color dialogRed: "#E02020"

    // the loading panel
    readonly property color panel: dark ? "#E6D8D8D8" : "#B3000000"
    readonly property color panelText: dark ? "#404040" : "#E6E6E6"
}
