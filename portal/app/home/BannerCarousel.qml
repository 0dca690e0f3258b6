import QtQuick
import portal

Pager {
    id: banners

    required property var logic
    property real radius: 0

    height: entries.length ? 77 : 0
    entries: logic.pictures
    interval: logic.interval
    duration: 300
    dots: true

    delegate: NetImage {
        id: banner

        required property int index
        required property string modelData

        width: banners.width
        height: banners.height
        radius: banners.radius
        url: modelData
        placeholder: "play_games/banner_picture_placeholder"

        TapArea {
            objectName: "banner" + banner.index
            throttle: 2000
            onTapped: banners.logic.choose(banner.index)
        }
    }
}
