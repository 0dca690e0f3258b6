import QtQuick
import QtMultimedia

Item {
    id: view

    property var logic
    readonly property var videoSink: output.videoSink

    CaptureSession {
        camera: Camera {
            active: view.logic !== null && view.logic !== undefined && view.logic.scanning
        }
        videoOutput: output
    }

    VideoOutput {
        id: output

        anchors.fill: parent
        fillMode: VideoOutput.PreserveAspectCrop
    }
}
