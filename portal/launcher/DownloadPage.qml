// A wide page: pictures of the game, and below them what is being fetched.
import QtQuick
import portal

Rectangle {
    id: page

    required property var logic

    color: "#14110F"

    SkinImage {
        anchors.fill: parent
        name: "game_res_download_bg"
        fit: "cover"
    }

    PictureCarousel {
        anchors.top: parent.top
        width: parent.width
        height: texts.y - 8
        entries: page.logic.pictures
    }

    IconButton {
        objectName: "age"
        x: 20
        y: 20
        width: 46
        height: 60
        name: "age_tips_txt_img"
        onTapped: page.logic.showAgeTips()
    }

    Column {
        id: texts

        anchors.horizontalCenter: parent.horizontalCenter
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 14
        width: Math.min(parent.width - 32, 720)
        spacing: 6

        Row {
            anchors.horizontalCenter: parent.horizontalCenter

            Line {
                text: "正在加载游戏运行必备资源"
            }

            Line {
                objectName: "begun"
                text: page.logic.filesBegun
                color: "#FCA000"
            }

            Line {
                objectName: "speed"
                text: "/" + page.logic.files + "   " + page.logic.speed + "KB/s"
            }
        }

        ProgressStrip {
            objectName: "strip"
            width: parent.width
            value: page.logic.progress
        }

        Item {
            width: parent.width
            height: percent.height

            Line {
                text: "加载过程中请不要关闭手机，请耐心等候"
            }

            Line {
                id: percent

                objectName: "percent"
                anchors.right: parent.right
                text: page.logic.percentText
            }
        }

        Line {
            width: parent.width
            text: page.logic.notice
            color: "#B8B0A8"
            font.pixelSize: 10
            horizontalAlignment: Text.AlignHCenter
            wrapMode: Text.Wrap
        }
    }

    component Line: AppText {
        color: "#F0E8DC"
        font.pixelSize: 13
    }
}
