// The question mark after a title.
import QtQuick
import portal

IconButton {
    objectName: "rules"
    x: 4
    width: 16
    height: 16
    name: "play_rank_rule_appbar_notice"
}
