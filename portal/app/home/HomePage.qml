// The first page: the stored splash, then a picture while the app gets ready.
import QtQuick
import portal

Rectangle {
    id: page

    required property var logic

    color: "#12303A"

    Loader {
        anchors.fill: parent
        sourceComponent: page.logic.splashShown ? splash : loading
    }

    Component {
        id: splash

        Image {
            source: page.logic.splashPicture
            cache: false // its file changes under the same name
            fillMode: Image.Stretch

            Rectangle {
                anchors.top: parent.top
                anchors.topMargin: 55
                anchors.right: parent.right
                anchors.rightMargin: 29
                width: page.logic.splashSkips ? left.implicitWidth + 16 : 40
                height: 30
                radius: 15
                color: "#80000000"

                AppText {
                    id: left

                    objectName: "splash"
                    anchors.centerIn: parent
                    text: page.logic.splashText
                    color: "#FFFFFF"
                    font.pixelSize: 12
                }

                TapArea {
                    onTapped: page.logic.skipSplash()
                }
            }
        }
    }

    Component {
        id: loading

        Item {
            PictureBox {
                anchors.fill: parent
                name: page.logic.is3D ? "loading_bg_jvq" : "loading_bg"
                fit: "cover"
            }

            AppText {
                x: 16
                y: 46
                text: page.logic.versionText
                color: "#E6FFFFFF"
                font.pixelSize: 12
            }

            Column {
                visible: !page.logic.is3D && !page.logic.isCommon
                anchors.horizontalCenter: parent.horizontalCenter
                y: parent.height * 0.12
                spacing: 6

                SkinImage {
                    anchors.horizontalCenter: parent.horizontalCenter
                    width: 240
                    height: 96
                    name: "loading_logo"
                }

                SkinImage {
                    anchors.horizontalCenter: parent.horizontalCenter
                    width: 240
                    height: 30
                    name: "loading_sub_logo"
                }
            }

            SkinImage {
                visible: !page.logic.is3D && page.logic.isCommon
                anchors.horizontalCenter: parent.horizontalCenter
                y: parent.height * 0.3
                width: 280
                height: 120
                name: "landscape_tip"
            }

            Column {
                anchors.bottom: parent.bottom
                anchors.bottomMargin: 28
                x: 20
                width: parent.width - 40
                spacing: 12

                PlayOnce {
                    visible: !page.logic.is3D && page.logic.isMultiEdition
                    anchors.horizontalCenter: parent.horizontalCenter
                    width: 210
                    height: 40
                    name: "home_url"
                }

                AppText {
                    objectName: "notice"
                    width: parent.width
                    text: page.logic.healthNotice
                    color: page.logic.is3D ? "#D8DCE4" : "#C3CDD0"
                    font.pixelSize: 9
                    lines: 1.5
                    wrapMode: Text.Wrap
                    horizontalAlignment: Text.AlignHCenter
                }

                ProgressStrip {
                    objectName: "bar"
                    width: parent.width
                    value: page.logic.shownProgress / 100
                }

                Item {
                    width: parent.width
                    height: 18

                    AppText {
                        text: "正在为您加载，请耐心等待"
                        color: "#FFFFFF"
                        font.pixelSize: 12
                    }

                    AppText {
                        objectName: "percent"
                        anchors.right: parent.right
                        text: page.logic.shownProgress + "%"
                        color: "#FFFFFF"
                        font.pixelSize: 12
                    }
                }
            }
        }
    }
}
