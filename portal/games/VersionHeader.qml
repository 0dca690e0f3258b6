// The head of a version's page: its video or first picture over a band with its name. It shrinks to a bar.
import QtQuick
import portal

Item {
    id: head

    required property var logic
    required property real statusBar
    required property real smallest
    required property real largest
    readonly property var detail: logic.detail
    readonly property var video: logic.video
    readonly property real expansion: Math.max(0, Math.min(1, (height - smallest) / (largest - smallest)))
    readonly property string firstPicture: detail.screenshots && detail.screenshots.length > 0 ? detail.screenshots[0].url : ""
    readonly property bool videoInSight: visible && height > largest / 2

    clip: true
    onVideoInSightChanged: watch()
    onVideoChanged: watch()
    Component.onCompleted: watch()

    function watch() {
        if (video)
            video.setInSight(videoInSight);
    }

    Rectangle {
        anchors.fill: parent
        color: Theme.dark ? "#181615" : "#000000"
    }

    Loader {
        y: head.statusBar + head.height - head.largest // it leaves upwards
        width: parent.width
        height: width * 9 / 16 + 0.5
        sourceComponent: head.video ? moving : still
    }

    Component {
        id: moving

        VideoView {
            logic: head.video
            covered: 40
        }
    }

    Component {
        id: still

        NetImage {
            url: head.firstPicture
        }
    }

    Item { // the band with the name
        id: band

        anchors.bottom: parent.bottom
        width: parent.width
        height: (head.expansion <= 0.08 ? head.smallest : 80) + 0.5
        clip: true

        NetImage { // so few points that it looks frosted
            width: 24
            height: 12
            scale: Math.max(parent.width / width, parent.height / height)
            transformOrigin: Item.TopLeft
            placeholder: "transparent"
            url: head.firstPicture
        }

        Rectangle {
            anchors.fill: parent
            color: "#73000000"
        }

        Column {
            x: 16
            anchors.verticalCenter: parent.verticalCenter
            width: parent.width - 32 - (points.visible ? points.width + 12 : 0)
            spacing: 10
            opacity: head.expansion

            Row {
                spacing: 4

                NetImage {
                    visible: head.detail.isShowGameInfoTag === 1 && url !== ""
                    width: 23
                    height: 23
                    fit: "contain"
                    url: head.detail.gameInfoTagUrl || ""
                }

                AppText {
                    objectName: "versionName"
                    width: Math.min(implicitWidth, band.width - 140)
                    text: (head.detail.isShowVelTor === 1 ? "区服: " : "") + (head.detail.versionName || "")
                    color: "#FFFFFF"
                    font.pixelSize: 20
                    font.bold: true
                    elide: Text.ElideRight
                }
            }

            Row {
                spacing: 6

                Repeater {
                    model: (head.detail.labelUrls || []).slice(0, 3)

                    NetImage {
                        required property string modelData

                        width: 46
                        height: 18
                        radius: 4
                        url: modelData
                    }
                }
            }
        }

        Column {
            id: points

            visible: head.logic.score !== ""
            anchors.right: parent.right
            anchors.rightMargin: 16
            y: 7
            opacity: head.expansion

            AppText {
                text: "版本评分"
                color: "#FFFFFF"
                font.pixelSize: 13
            }

            AppText {
                objectName: "versionScore"
                anchors.horizontalCenter: parent.horizontalCenter
                text: head.logic.score
                color: "#FFD65C"
                font.pixelSize: 34
                font.bold: true
            }
        }

        AppText {
            anchors.horizontalCenter: parent.horizontalCenter
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 13
            width: Math.min(implicitWidth, parent.width - 120)
            opacity: 1 - Math.min(1, head.expansion * 5)
            text: head.detail.versionName || ""
            color: "#FFFFFF"
            font.pixelSize: 18
            font.bold: true
            elide: Text.ElideRight
        }
    }
}
