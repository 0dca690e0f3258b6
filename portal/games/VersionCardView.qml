// One version of the game; some have a large picture.
import QtQuick
import portal

Item {
    id: card

    required property var logic // a VersionCardsLogic
    required property int index
    required property var model
    readonly property bool wide: model.wide

    height: wide ? (width - 24) * 9 / 16 + 10 : 108

    component Score: Row {
        property string text
        property real size: 12
        property color tone

        visible: text !== ""
        spacing: 3

        SkinImage {
            anchors.verticalCenter: parent.verticalCenter
            width: parent.size
            height: parent.size
            name: "star_full"
        }

        AppText {
            text: parent.text
            color: parent.tone
            font.pixelSize: parent.size
            font.bold: true
        }
    }

    component Labels: Row { // those that fit
        id: labels

        property var texts: []
        property bool is3D: false
        property color tone: Theme.textSoft

        height: 17
        spacing: 3
        clip: true

        GradientShape {
            visible: labels.is3D
            width: 22
            height: 16
            radius: 3
            text: "3D"
            fontSize: 11
            borderColors: ["#3DAAFF", "#2273F5"]
            borderWidth: 0.8
        }

        Repeater {
            model: labels.texts

            Rectangle {
                required property string modelData

                visible: x + width <= labels.width
                width: label.implicitWidth + 8
                height: 16
                radius: 3
                color: "transparent"
                border.width: 1
                border.color: Qt.alpha(labels.tone, 0.45)

                AppText {
                    id: label

                    anchors.centerIn: parent
                    text: parent.modelData
                    color: labels.tone
                    font.pixelSize: 10
                }
            }
        }
    }

    component Title: Row {
        id: title

        property string text
        property string picture // of a new version
        property bool hasCloud: false
        property bool strong: false
        property color tone: Theme.title
        readonly property bool truncated: name.truncated
        readonly property real room: width - Math.min(name.implicitWidth, 100) // for marks; names differ at their end

        spacing: 4

        AppText {
            id: name

            width: Math.min(implicitWidth, title.width - (fresh.visible ? 44 : 0) - (cloud.visible ? 52 : 0))
            text: title.text
            color: title.tone
            font.pixelSize: 16
            font.bold: title.strong
            elide: Text.ElideRight
        }

        NetImage {
            id: fresh

            anchors.verticalCenter: parent.verticalCenter
            visible: title.picture !== "" && title.room >= (title.hasCloud ? 96 : 44)
            width: 40
            height: 17
            fit: "contain"
            placeholder: "transparent"
            error: "transparent"
            url: title.picture
        }

        SkinImage {
            id: cloud

            anchors.verticalCenter: parent.verticalCenter
            visible: title.hasCloud && title.room >= 52
            width: 48
            height: 17
            name: "ic_version_hall_cloud_support"
        }
    }

    Rectangle {
        anchors.fill: parent
        anchors.leftMargin: 12
        anchors.rightMargin: 12
        anchors.topMargin: 5
        anchors.bottomMargin: 5
        radius: 8
        color: Theme.card
    }

    Loader {
        x: 12
        y: 5
        width: parent.width - 24
        height: parent.height - 10
        sourceComponent: card.wide ? large : usual
    }

    Component {
        id: large

        Item {
            NetImage {
                anchors.fill: parent
                radius: 8
                url: card.model.picture
            }

            Rectangle {
                anchors.bottom: parent.bottom
                width: parent.width
                height: 80
                radius: 8
                gradient: Gradient {
                    GradientStop {
                        position: 0
                        color: "#00000000"
                    }
                    GradientStop {
                        position: 1
                        color: "#C0000000"
                    }
                }
            }

            Column {
                x: 12
                anchors.bottom: parent.bottom
                anchors.bottomMargin: 10
                width: parent.width - 24
                spacing: 6

                Title {
                    width: parent.width
                    text: card.model.title
                    picture: card.model.newLabel
                    hasCloud: card.model.hasCloud
                    strong: true
                    tone: "#FFFFFF"
                }

                Row {
                    spacing: 8

                    Score {
                        text: card.model.score
                        size: 16
                        tone: "#FFD65C"
                    }

                    Labels {
                        width: 200
                        texts: card.model.labels
                        is3D: card.model.is3D
                        tone: "#E8E8E8"
                    }
                }
            }
        }
    }

    Component {
        id: usual

        Item {
            NetImage {
                id: picture

                x: 10
                anchors.verticalCenter: parent.verticalCenter
                width: 115
                height: 77
                radius: 6
                url: App.resized(card.model.picture, 112)
            }

            Column {
                anchors.left: picture.right
                anchors.leftMargin: 8
                anchors.right: parent.right
                anchors.rightMargin: 10
                anchors.verticalCenter: parent.verticalCenter
                spacing: 4

                Title {
                    objectName: "versionName" + card.index
                    width: parent.width - (card.model.recommended ? 36 : 0) // its corner
                    text: card.model.title
                    picture: card.model.newLabel
                    hasCloud: card.model.hasCloud
                }

                Labels {
                    width: parent.width - 74
                    texts: card.model.labels
                    is3D: card.model.is3D
                }

                Row {
                    width: parent.width - 74
                    spacing: 5

                    Score {
                        id: score

                        text: card.model.score
                        tone: Theme.price
                    }

                    AppText {
                        width: parent.width - (score.visible ? score.width + 5 : 0)
                        text: card.model.about
                        color: Theme.hint
                        font.pixelSize: 12
                        elide: Text.ElideRight
                    }
                }

                AppText { // a narrow card has room for the day alone
                    width: parent.width - 74
                    text: (width < 95 ? "" : "上架时间 ") + (width < 140 ? card.model.shelfTime.split(" ")[0] : card.model.shelfTime)
                    color: Theme.hint
                    font.pixelSize: 10
                    elide: Text.ElideRight
                }
            }
        }
    }

    SkinImage {
        visible: card.model.recommended
        anchors.right: parent.right
        anchors.rightMargin: 12
        y: 5
        width: 44
        height: 44
        name: "icon_version_hall_recommend"
    }

    TapArea {
        objectName: "version" + card.index
        onTapped: card.logic.openVersion(card.index)
    }

    GoldButton {
        objectName: "servers" + card.index
        visible: !card.wide
        anchors.right: parent.right
        anchors.rightMargin: 22
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 16
        width: 64
        height: 28
        fontSize: 13
        text: "选服"
        onTapped: card.logic.openVersion(card.index, true)
    }
}
