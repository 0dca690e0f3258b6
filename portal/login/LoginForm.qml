// What a login page asks for, and the button that sends it.
import QtQuick

Column {
    property Item button: null

    spacing: 20
}
