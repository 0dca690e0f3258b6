// The delegate of TabPages: a page that is made when it first comes into sight, and stays from then on.
import QtQuick

Loader {
    required property int index
    readonly property ListView view: ListView.view
    readonly property bool near: view !== null && (index === view.currentIndex || (view.moving && Math.abs(index - view.currentIndex) < 2))
    property bool wasNear: false

    width: view ? view.width : 0
    height: view ? view.height : 0
    active: wasNear
    onNearChanged: wasNear = wasNear || near
    Component.onCompleted: wasNear = near
}
