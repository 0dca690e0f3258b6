// When a server opened or will open: the day in a column of its own, then the time.
import QtQuick
import portal

Row {
    id: time

    required property var row // a VersionServerRow

    TextMetrics {
        id: widest

        font: day.font
        text: "22-22 "
    }

    AppText {
        id: day

        width: widest.advanceWidth
        text: time.row.day
        color: Theme.textSoft
        font.pixelSize: 13
    }

    AppText {
        text: time.row.time
        color: time.row.isToday ? Theme.price : Theme.textSoft
        font.pixelSize: 13
    }
}
