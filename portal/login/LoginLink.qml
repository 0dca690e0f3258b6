import QtQuick
import portal

TextButton {
    color: Theme.loginText
    font.pixelSize: 16
    inset: 0
}
