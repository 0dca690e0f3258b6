// `passed` turns true with the frame after the first one. What takes time to build waits for it, so that a page answers the
// tap at once.
import QtQuick

Timer {
    property bool passed: false

    running: true
    interval: 1
    onTriggered: passed = true
}
