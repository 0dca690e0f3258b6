// One open server: its game with marks, what it says of itself, when it opens. A long press sends it away.
import QtQuick
import portal

Item {
    id: card

    required property var logic // a GameCardsLogic
    required property int index
    required property var model
    readonly property bool chosen: model.id === logic.selected

    height: 74

    Rectangle {
        id: plate

        anchors.fill: parent
        anchors.leftMargin: 8
        anchors.rightMargin: 8
        anchors.topMargin: 3
        anchors.bottomMargin: 3
        radius: 10
        color: card.chosen ? Theme.cardWarm : Theme.card
        border.width: card.chosen ? 1 : 0
        border.color: Theme.goldBottom
        clip: true

        Loader {
            anchors.fill: parent
            active: card.model.background !== ""
            sourceComponent: NetImage {
                radius: 10
                fit: "fill"
                placeholder: "transparent"
                error: "transparent"
                url: card.model.background

                Rectangle { // the text has to be read over any picture, which shows where it ends
                    id: veil

                    readonly property real textEnd: Math.max(marks.x + marks.implicitWidth, synopsis.x + synopsis.contentWidth, time.x + time.contentWidth)

                    anchors.fill: parent
                    radius: 8 // no edge of the picture around it
                    gradient: Gradient {
                        orientation: Gradient.Horizontal

                        GradientStop {
                            position: Math.min(veil.textEnd, start.x) / card.width
                            color: Qt.alpha(plate.color, Theme.dark ? 0.65 : 0.85)
                        }
                        GradientStop {
                            position: 1
                            color: Qt.alpha(plate.color, 0)
                        }
                    }
                }
            }
        }

        Loader {
            height: parent.height
            active: card.model.sweeps
            sourceComponent: GradientShape { // a light that passes over the card
                id: light

                width: 70
                height: 68
                direction: "right"
                colors: ["#00FFE9A8", "#40FFE9A8", "#00FFE9A8"]

                NumberAnimation on x { // once, when the card comes into sight: what moves on and on empties the battery
                    running: light.visible
                    from: -70
                    to: card.width
                    duration: 1600
                }
            }
        }
    }

    SkinImage {
        id: icon

        x: 18
        anchors.verticalCenter: parent.verticalCenter
        width: 52
        height: 52
        fit: "cover"
        name: card.model.icon
    }

    AppText {
        id: title

        anchors.left: icon.right
        anchors.leftMargin: 8
        y: 9
        width: Math.min(implicitWidth, Math.max(40, start.x - x - marks.implicitWidth - 12)) // the marks come first
        text: card.model.title
        color: Theme.title
        font.pixelSize: 16
        elide: Text.ElideRight
    }

    GameMarks {
        id: marks

        anchors.left: title.right
        anchors.leftMargin: 6
        anchors.verticalCenter: title.verticalCenter
        width: Math.max(0, start.x - x - 6) // the last ones have to go
        clip: true
        model: card.model.marks
        pictureHeight: 18
        spacing: 4
    }

    AppText {
        id: synopsis

        x: title.x
        y: 31
        width: start.x - x - 6
        visible: !(card.chosen && truncated)
        text: card.model.synopsis
        color: Theme.textSoft
        font.pixelSize: 12
        elide: Text.ElideRight
    }

    Loader {
        x: title.x
        y: 31
        width: synopsis.width
        active: card.chosen && synopsis.truncated
        sourceComponent: Marquee {
            text: card.model.synopsis
            color: Theme.textSoft
            font.pixelSize: 12
            pace: 245
        }
    }

    NetImage {
        id: tag

        x: title.x
        y: 51
        visible: url !== ""
        width: visible ? 30 : 0
        height: 13
        fit: "contain"
        placeholder: "transparent"
        error: "transparent"
        url: card.model.tag
    }

    AppText {
        id: time

        anchors.left: tag.right
        anchors.leftMargin: tag.visible ? 4 : 0
        y: 50
        width: start.x - x - 6
        text: card.model.time
        color: Theme.hint
        font.pixelSize: 12
        elide: Text.ElideRight
    }

    TapArea {
        objectName: "card" + card.index
        throttle: 2000
        onTapped: card.logic.openAdvert(card.index)
        onPressAndHold: card.logic.askWhy(card.index, card.mapToItem(null, 0, 0).y)
    }

    GoldButton {
        id: start

        objectName: "enter" + card.index
        anchors.right: parent.right
        anchors.rightMargin: 18
        anchors.verticalCenter: parent.verticalCenter
        width: 64
        height: 28
        fontSize: 13
        text: card.model.isNear ? "开始" : "选服"
        colors: card.model.isNear ? ["#FF9A4D", "#F2642C"] : Theme.gold
        textColor: card.model.isNear ? "#FFFFFF" : Theme.goldText
        onTapped: card.logic.start(card.index)
    }
}
