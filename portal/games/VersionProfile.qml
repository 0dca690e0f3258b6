// What an edition is about. It ends with the way back to the servers.
import QtQuick
import portal

Item {
    id: profile

    required property var logic

    signal serversWanted

    component Heading: Row {
        property string icon
        property string text

        height: 34
        spacing: 6

        SkinImage {
            anchors.verticalCenter: parent.verticalCenter
            width: 20
            height: 20
            name: parent.icon
        }

        AppText {
            anchors.verticalCenter: parent.verticalCenter
            text: parent.text
            color: Theme.title
            font.pixelSize: 16
            font.bold: true
        }
    }

    component LongText: Column {
        id: passage

        property string text
        property bool open: false

        width: parent ? parent.width : 0

        Item {
            width: parent.width
            height: Math.min(whole.implicitHeight, passage.open ? Infinity : 4 * 22)
            clip: true

            Behavior on height {
                NumberAnimation {
                    duration: 150
                }
            }

            AppText {
                id: whole

                width: parent.width
                text: passage.text
                lineHeightMode: Text.FixedHeight
                lineHeight: 22
                wrapMode: Text.Wrap
            }
        }

        IconButton {
            visible: whole.implicitHeight > 4 * 22
            anchors.horizontalCenter: parent.horizontalCenter
            width: 24
            height: 24
            fit: "contain"
            name: passage.open ? "profile_collapse" : "profile_expand"
            onTapped: passage.open = !passage.open
        }
    }

    Flickable {
        id: scroll

        objectName: "profile"
        anchors.fill: parent
        visible: profile.logic.status === PageLogic.Success
        contentHeight: content.height + 32
        boundsBehavior: Flickable.StopAtBounds
        clip: true

        Column {
            id: content

            x: 16
            y: 12
            width: scroll.width - 32
            spacing: 10

            Pager {
                visible: count > 0
                width: parent.width
                height: width * 9 / 16
                dots: true
                duration: 500
                entries: profile.logic.pictures

                delegate: NetImage {
                    required property string modelData

                    width: content.width
                    height: width * 9 / 16
                    radius: 8
                    url: App.resized(modelData, width - 32)
                }
            }

            AppText {
                objectName: "profileTitle"
                width: parent.width
                text: profile.logic.title
                color: Theme.title
                font.pixelSize: 18
                font.bold: true
                elide: Text.ElideRight
            }

            Row {
                visible: profile.logic.tags.length > 0
                spacing: 6

                Repeater {
                    model: profile.logic.tags

                    NetImage {
                        required property string modelData

                        width: 46
                        height: 18
                        fit: "contain"
                        placeholder: "transparent"
                        url: modelData
                    }
                }
            }

            Heading {
                visible: profile.logic.gifts.length > 0
                icon: "gift_code"
                text: "礼包码"
            }

            GiftCodes {
                visible: profile.logic.gifts.length > 0
                width: parent.width
                model: profile.logic.gifts
            }

            Heading {
                visible: profile.logic.hasRecord
                icon: "profile_detail"
                text: "游戏介绍"
            }

            LongText {
                visible: profile.logic.hasRecord
                text: profile.logic.introduction
            }

            Heading {
                visible: profile.logic.servers.length > 0
                icon: "profile_time_icon"
                text: "开区时间"
            }

            Repeater {
                model: profile.logic.servers

                Item {
                    id: server

                    required property int index
                    required property var modelData

                    width: content.width
                    height: 38

                    AppText {
                        id: time

                        anchors.verticalCenter: parent.verticalCenter
                        width: 90
                        text: server.modelData.time
                        color: Theme.textSoft
                        font.pixelSize: 13
                    }

                    AppText {
                        anchors.left: time.right
                        anchors.right: start.left
                        anchors.rightMargin: 8
                        anchors.verticalCenter: parent.verticalCenter
                        text: server.modelData.name
                        color: Theme.title
                        elide: Text.ElideRight
                    }

                    GoldButton {
                        id: start

                        objectName: "startOpening" + server.index
                        anchors.right: parent.right
                        anchors.verticalCenter: parent.verticalCenter
                        width: 80
                        height: 28
                        fontSize: 13
                        text: "开始游戏"
                        onTapped: profile.logic.start(server.index)
                    }
                }
            }

            Heading {
                visible: profile.logic.welfare !== ""
                icon: "profile_welfware_icon"
                text: "版本福利"
            }

            LongText {
                visible: profile.logic.welfare !== ""
                text: profile.logic.welfare
            }

            IconButton {
                objectName: "toServers"
                visible: profile.logic.hasRecord
                width: parent.width
                height: width * 77 / 688
                name: "profile_enter_server_list"
                onTapped: profile.serversWanted()
            }
        }
    }

    LoadFailed {
        anchors.centerIn: parent
        logic: profile.logic
    }

    LoadingOverlay {
        loading: profile.logic.status === PageLogic.Loading
        blocking: false
    }
}
