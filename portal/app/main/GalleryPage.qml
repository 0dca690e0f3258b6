import QtQuick
import portal

Item {
    required property var logic

    AppText {
        anchors.centerIn: parent
        text: "共用控件"
    }
}
