// A medal whose levels light up one after the other, to the one that the player has.
import QtQuick
import portal

Rectangle {
    id: card

    required property var medal // {folder, name, levels, level}
    readonly property int levels: medal.levels
    readonly property int level: medal.level
    readonly property real track: width - 146
    readonly property real step: (track - 21) / (levels - 1) // from one level to the next
    property int lit: 0
    property real filled: 0

    implicitHeight: 119
    color: Theme.card

    Timer {
        property int elapsed: 0

        interval: 50
        repeat: true
        running: card.level > 0 && !done
        onTriggered: {
            elapsed += interval;
            card.filled += card.lit + 1 < card.level ? card.step / 3 : 7;
            if (card.lit === card.level) {
                if (card.level === card.levels)
                    card.filled = card.track;
                done = true;
            } else if ((card.lit + 1) * 150 < elapsed) {
                card.lit += 1;
            }
        }

        property bool done: false
    }

    Column {
        x: 20
        y: 20
        width: card.track
        spacing: 16

        Item {
            width: parent.width
            height: 20

            AppText {
                objectName: card.objectName + "Name"
                text: card.medal.name
                color: Theme.title
                font.pixelSize: 16
            }

            AppText {
                objectName: card.objectName + "Progress"
                anchors.right: parent.right
                anchors.verticalCenter: parent.verticalCenter
                text: card.lit + "/" + card.levels
                color: Theme.hint
            }
        }

        Rectangle {
            width: parent.width
            height: 8
            radius: 4
            color: Theme.scoreBar

            GradientShape {
                width: Math.min(card.track, card.filled)
                height: parent.height
                radius: 4
                colors: Theme.gold
            }
        }

        Row {
            spacing: card.step - 21

            Repeater {
                model: card.levels

                SkinImage {
                    required property int index

                    width: 21
                    height: 21
                    name: card.medal.folder + (index < card.lit ? "light/" : "gray/") + (index + 1)
                }
            }
        }
    }

    SkinImage {
        anchors.right: parent.right
        anchors.rightMargin: 16
        anchors.verticalCenter: parent.verticalCenter
        width: 90
        height: 90
        name: "medal_bg"

        Loader {
            anchors.centerIn: parent
            width: 80
            height: 72
            sourceComponent: card.level > 0 && card.lit === card.level ? moving : still
        }
    }

    Component {
        id: still

        SkinImage {
            name: card.medal.folder + "title1/0"
        }
    }

    Component {
        id: moving

        AnimatedImage {
            paused: !visible // under another page
            source: Skin.url(card.medal.folder + "title1/" + card.level, "gif", Theme.dark)
        }
    }
}
