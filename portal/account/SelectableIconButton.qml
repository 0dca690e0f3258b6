// A picture that stays selected after its first tap.
import QtQuick
import portal

IconButton {
    id: button

    property string icon
    property string selectedIcon
    property bool selected: false

    name: selected ? selectedIcon : icon
    onTapped: selected = true
}
