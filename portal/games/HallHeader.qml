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

        Loader { // the publisher's own package says so
            anchors.horizontalCenter: parent.horizontalCenter
            anchors.bottom: user.top
            anchors.bottomMargin: 1
            width: 100
            height: 17.5
            active: header.caption !== "" && header.head.isOfficial
            sourceComponent: SkinImage {
                name: "zhaoveltor"
                fit: "contain"
            }
        }

        AvatarImageView {
            id: user

            x: 8
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 4.5
            width: 43
            height: 43
            inset: 7.5
            frame: "30"
            marked: header.head.hasRisk
            url: User.headImg

            TapArea {
                objectName: "profile"
                onTapped: header.head.open("/personal_data_screen")
            }
        }

        Item {
            id: middle

            anchors.left: user.right
            anchors.leftMargin: 6
            anchors.right: messages.left
            anchors.rightMargin: 12
            anchors.verticalCenter: user.verticalCenter
            height: 33

            SearchEntry {
                anchors.fill: parent
                visible: header.caption !== ""
                text: header.caption
                onTapped: header.searched()
            }
        }

        MessageIcon {
            id: messages

            anchors.right: parent.right
            anchors.rightMargin: 10
            anchors.verticalCenter: user.verticalCenter
            onTapped: header.head.open("/message_list_screen", {"pushedScreen": "/message_list_screen"})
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
