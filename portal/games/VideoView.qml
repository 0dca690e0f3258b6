// A video under its controls.
import QtQuick
import portal

Item {
    id: view

    required property var logic // a VideoViewLogic
    readonly property VideoPlayer player: logic.player
    property real covered: 0 // at its lower edge, by something of the page's
    readonly property bool dimmed: !player.playing || logic.controlsShown

    VideoPicture {
        anchors.fill: parent
        player: view.player
    }

    Rectangle {
        anchors.fill: parent
        color: "#000000"
        opacity: view.dimmed ? 0.35 : 0

        Behavior on opacity {
            NumberAnimation {
                duration: 400
            }
        }
    }

    TapArea {
        onTapped: view.player.ended ? view.logic.togglePlay() : view.logic.toggleControls()
    }

    Row {
        objectName: "replay"
        visible: view.player.ended
        anchors.centerIn: parent
        spacing: 8

        SkinImage {
            width: 24
            height: 24
            name: "replay"
        }

        AppText {
            anchors.verticalCenter: parent.verticalCenter
            text: "重播"
            color: "#FFFFFF"
            font.pixelSize: 16
        }
    }

    Spinner {
        id: loading

        anchors.centerIn: parent
        width: 36
        height: 36
        visible: !view.player.ready && view.player.fault === ""
    }

    AppText {
        objectName: "videoArrived"
        visible: loading.visible && view.player.arrived > 0
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.top: loading.bottom
        anchors.topMargin: 8
        text: Math.floor(view.player.arrived * 100) + "%"
        color: "#FFFFFF"
        font.pixelSize: 12
    }

    AppText {
        objectName: "videoFault"
        visible: text !== ""
        anchors.centerIn: parent
        text: view.player.fault
        color: "#FFFFFF"
    }

    IconButton {
        objectName: "playVideo"
        visible: view.player.ready && !view.player.ended && view.player.fault === ""
        anchors.centerIn: parent
        width: 56
        height: 56
        name: view.player.playing ? "player_pause" : "player_play"
        opacity: view.dimmed ? 1 : 0
        onTapped: view.logic.togglePlay()

        Behavior on opacity {
            NumberAnimation {
                duration: 400
            }
        }
    }

    Item {
        anchors.bottom: parent.bottom
        anchors.bottomMargin: view.covered
        width: parent.width
        height: 40
        visible: opacity > 0
        enabled: view.logic.controlsShown
        opacity: view.logic.controlsShown ? 1 : 0

        Behavior on opacity {
            NumberAnimation {
                duration: 400
            }
        }

        IconButton {
            id: sound

            objectName: "muteVideo"
            x: 14
            anchors.verticalCenter: parent.verticalCenter
            width: 22
            height: 22
            name: view.logic.muted ? "player_volume_off" : "player_volume_on"
            onTapped: view.logic.toggleMute()
        }

        AppText {
            id: elapsed

            objectName: "elapsed"
            anchors.left: sound.right
            anchors.leftMargin: 12
            anchors.verticalCenter: parent.verticalCenter
            text: view.logic.timeText(view.logic.shownPosition)
            color: "#FFFFFF"
            font.pixelSize: 12
        }

        VideoBar {
            anchors.left: elapsed.right
            anchors.right: total.left
            anchors.margins: 10
            height: parent.height
            visible: view.player.duration > 0
            value: view.logic.shownPosition
            maximum: view.player.duration
            onDragged: value => view.logic.drag(value)
            onDropped: view.logic.drop()
        }

        AppText {
            id: total

            anchors.right: whole.left
            anchors.rightMargin: 12
            anchors.verticalCenter: parent.verticalCenter
            text: view.logic.timeText(view.player.duration)
            color: "#FFFFFF"
            font.pixelSize: 12
        }

        IconButton {
            id: whole

            objectName: "wholeScreen"
            anchors.right: parent.right
            anchors.rightMargin: 14
            anchors.verticalCenter: parent.verticalCenter
            width: 22
            height: 22
            name: view.logic.fullScreen ? "player_fullscreen_exit" : "player_fullscreen"
            onTapped: view.logic.toggleFullScreen()
        }
    }
}
