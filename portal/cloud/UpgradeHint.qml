import QtQuick
import portal

SkinImage {
    required property var logic

    width: 139
    height: 60
    name: "play_games/icon_device_upgrade_desc"
}
