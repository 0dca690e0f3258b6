import QtQuick
import portal

SkinImage {
    required property var logic

    width: 172
    height: 60.5
    name: "bonus_points/descrption"
}
