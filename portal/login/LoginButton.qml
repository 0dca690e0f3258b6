// The main button of the login pages.
import QtQuick
import portal

GoldButton {
    width: parent ? parent.width : implicitWidth
    radius: 22
    direction: "right"
    colors: ["#FDBD1D", "#FCA000"]
    textColor: Theme.dark ? "#141414" : "#FFFFFF"
    disabledColors: [Theme.dark ? "#777777" : "#CCCCCC"]
}
