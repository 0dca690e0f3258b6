import QtQuick
import portal

SkinImage {
    required property var logic

    height: width / 2.13
    name: logic.url === "" ? "alert_land_scape_photo" : logic.url
    format: "gif"
}
