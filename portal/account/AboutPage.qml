import QtQuick
import portal

Page {
    id: page

    title: "关于我们"

    TapArea {
        objectName: "anywhere"
        onTapped: page.logic.tap()
    }

    Column {
        y: 40
        width: parent.width
        spacing: 14

        NetImage {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 96
            height: 96
            radius: 20
            url: page.logic.logo
        }

        AppText {
            objectName: "version"
            anchors.horizontalCenter: parent.horizontalCenter
            text: page.logic.versionText
        }

        AppText {
            objectName: "device"
            anchors.horizontalCenter: parent.horizontalCenter
            text: page.logic.deviceText
            color: Theme.hint
            font.pixelSize: 11
        }
    }

    Column {
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 36
        width: parent.width
        spacing: 10

        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            spacing: 2

            Repeater {
                model: ["《服务条款》", "《隐私政策》", "《第三方SDK目录》"]

                Row {
                    id: entry

                    required property string modelData
                    required property int index

                    AppText {
                        anchors.verticalCenter: parent.verticalCenter
                        visible: entry.index > 0
                        text: "|"
                        color: Theme.hint
                    }

                    TextButton {
                        objectName: "agreement" + entry.index
                        text: entry.modelData
                        color: Theme.link
                        font.pixelSize: 13
                        inset: 4
                        onTapped: page.logic.openAgreement(entry.index)
                    }
                }
            }
        }

        Repeater {
            model: page.logic.records

            AppText {
                required property string modelData

                anchors.horizontalCenter: parent.horizontalCenter
                width: Math.min(implicitWidth, parent.width - 32)
                text: modelData
                color: Theme.hint
                font.pixelSize: 11
                wrapMode: Text.Wrap
                horizontalAlignment: Text.AlignHCenter
            }
        }

        TextButton {
            objectName: "icp"
            visible: text !== ""
            anchors.horizontalCenter: parent.horizontalCenter
            text: page.logic.icpText === "" ? "" : page.logic.icpText + " ›"
            color: Theme.hint
            font.pixelSize: 11
            inset: 2
            onTapped: page.logic.openIcpLookup()
        }
    }
}
