// The head of the hall's pages: the user, whatever the page puts beside him, the messages; the lottery below.
import QtQuick
import portal

Item {
    id: header

    required property var head // a HallHeadLogic
    property string caption // of the search; "" for none
    default property alias content: middle.data

    signal searched

    width: parent ? parent.width : 0
    height: head.hasLottery ? 126 : 91

    PictureBox {
        width: parent.width
        height: 91
        name: "qwy_top_bg"

        Item {
            id: user

            x: 12
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 8
            width: 34
            height: 34

            Rectangle {
                anchors.fill: parent
                radius: 17
                color: Theme.goldTop
            }

            NetImage {
                anchors.fill: parent
                anchors.margins: 2
                radius: 15
                placeholder: "head"
                error: "head"
                url: User.headImg
            }

            Rectangle {
                visible: header.head.hasRisk
                anchors.right: parent.right
                width: 8
                height: 8
                radius: 4
                color: "#E5452F"
            }

            TapArea {
                objectName: "profile"
                onTapped: header.head.open("/personal_data_screen")
            }
        }

        Item {
            id: middle

            anchors.left: user.right
            anchors.leftMargin: 10
            anchors.right: messages.left
            anchors.rightMargin: 12
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 8
            height: 34

            SearchEntry {
                anchors.fill: parent
                visible: header.caption !== ""
                text: header.caption
                onTapped: header.searched()
            }
        }

        Item {
            id: messages

            anchors.right: parent.right
            anchors.rightMargin: 12
            anchors.verticalCenter: user.verticalCenter
            width: 30
            height: 30

            SkinImage {
                anchors.fill: parent
                name: "home_message_icon"
            }

            Rectangle {
                visible: User.messageHintCount > 0
                x: parent.width - width / 2 - 4
                y: -3
                width: Math.max(15, count.implicitWidth + 8)
                height: 15
                radius: 7.5
                color: "#E5452F"

                AppText {
                    id: count

                    anchors.centerIn: parent
                    text: User.messageHintCount > 98 ? "99+" : User.messageHintCount
                    color: "#FFFFFF"
                    font.pixelSize: 10
                }
            }

            TapArea {
                objectName: "messages"
                anchors.margins: -6
                onTapped: header.head.open("/message_list_screen", {"pushedScreen": "/message_list_screen"})
            }
        }
    }

    Loader {
        y: 91
        width: parent.width
        height: 35
        active: header.head.hasLottery
        sourceComponent: PictureBox {
            name: "open_server_lottery_bg"

            SkinImage {
                id: bugle

                x: 14
                anchors.verticalCenter: parent.verticalCenter
                width: 20
                height: 20
                name: "open_server_bugle_icon"
            }

            NoticeTicker {
                anchors.left: bugle.right
                anchors.leftMargin: 8
                anchors.right: parent.right
                anchors.rightMargin: 12
                height: parent.height
                interval: 3000
            }

            TapArea {
                objectName: "lottery"
                onTapped: header.head.openLottery()
            }
        }
    }
}
