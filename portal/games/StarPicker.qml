import QtQuick
import portal

Row {
    id: row

    property int score: 0
    property real starSize: 28

    signal picked(int score)

    spacing: 3

    Repeater {
        model: 5

        SkinImage {
            id: star

            required property int index

            width: row.starSize
            height: row.starSize
            name: index < row.score ? "comment_score_yes" : "comment_score_no"

            TapArea {
                objectName: "star" + (star.index + 1)
                anchors.topMargin: -10
                anchors.bottomMargin: -10
                onTapped: row.picked(star.index + 1)
            }
        }
    }
}
