// Shows the picture of a VideoPlayer from the moment that it is there.
import QtQuick
import QtMultimedia

VideoOutput {
    id: pane

    required property var player

    fillMode: VideoOutput.PreserveAspectFit
    Component.onCompleted: player.showOn(pane)
}
