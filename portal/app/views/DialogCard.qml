// The white card of a dialog, as wide as all dialogs are.
import QtQuick
import portal

Rectangle {
    implicitWidth: parent ? App.dialogWidth(parent.width, parent.height) : 272
    radius: 12
    color: Theme.dialog
}
