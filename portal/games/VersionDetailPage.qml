// One version of the game. Its head, its facts and the bar of tabs lie over both tabs and follow the one that scrolls.
import QtQuick
import portal

Rectangle {
    id: page

    required property var logic
    readonly property real statusBar: 47

    color: Theme.dark ? "#181615" : "#FFFEFC"

    PictureBox {
        anchors.fill: parent
        name: "bg_version_hall"
    }

    Loader {
        id: content

        anchors.fill: parent
        active: page.logic.status === PageLogic.Success
        sourceComponent: whole
    }

    LoadFailed {
        anchors.centerIn: parent
        logic: page.logic
    }

    LoadingOverlay {
        loading: page.logic.status === PageLogic.Loading
    }

    Rectangle {
        readonly property real shown: content.item ? content.item.expansion : 1

        x: 16
        y: page.statusBar
        width: 36
        height: 36
        radius: 18
        color: Qt.rgba(0, 0, 0, 0.5 * shown)

        IconButton {
            objectName: "back"
            anchors.centerIn: parent
            width: 20
            height: 32
            name: "version_detail_back"
            onTapped: page.logic.close()
        }
    }

    Component {
        id: whole

        Item {
            id: body

            readonly property real largest: page.width * 9 / 16 + 40 + page.statusBar
            readonly property real smallest: page.statusBar + 40
            readonly property real info: page.logic.infoHeight
            readonly property real room: largest + info + tabs.height // above each tab's content
            readonly property real pinned: largest - smallest + info // scrolled so far, the bar of tabs stands still
            readonly property Flickable current: lists.currentIndex === 0 ? lists.first : lists.second
            readonly property real expansion: head.expansion
            readonly property real offset: current ? scrolled(current) : 0

            function scrolled(list) {
                return Math.max(0, list.contentY - list.originY + list.topMargin);
            }

            // The other tab begins where this one is, or further down if it was there.
            function align() {
                const other = current === lists.first ? lists.second : lists.first;
                if (other)
                    other.contentY = other.originY - other.topMargin + (offset < pinned ? offset : Math.max(pinned, scrolled(other)));
            }

            TabPages {
                id: lists

                property Flickable first: null
                property Flickable second: null

                anchors.fill: parent
                pages: 2
                onMovementStarted: body.align()

                delegate: Loader {
                    id: side

                    required property int index

                    width: lists.width
                    height: lists.height
                    clip: true
                    sourceComponent: index === 0 ? introduction : comments
                }
            }

            Component {
                id: introduction

                VersionIntro {
                    logic: page.logic
                    topMargin: body.room
                    bottomMargin: Math.max(0, height - body.smallest - tabs.height - contentHeight)
                    Component.onCompleted: {
                        contentY = -body.room;
                        lists.first = this;
                    }
                }
            }

            Component {
                id: comments

                VersionComments {
                    id: said

                    logic: page.logic.comments
                    topInset: body.room
                    view.bottomMargin: Math.max(0, height - body.smallest - tabs.height - view.contentHeight)
                    Component.onCompleted: lists.second = said.view
                }
            }

            Item { // part of the list that scrolls, so that a drag may begin on its buttons; it stays while the tabs move
                readonly property bool moves: lists.contentX !== lists.currentIndex * lists.width

                parent: moves || !body.current ? body : body.current
                width: body.width
                height: body.height

                VersionInfo {
                    y: body.largest - body.offset
                    width: parent.width
                    height: body.info
                    visible: y + height > body.smallest
                    clip: true
                    logic: page.logic
                }

                Rectangle {
                    id: tabs

                    y: Math.max(body.smallest, body.largest + body.info - body.offset)
                    width: parent.width
                    height: 56
                    color: body.offset >= body.pinned ? page.color : "transparent"

                    Row {
                        anchors.fill: parent

                        Repeater {
                            model: ["详情", "评价"]

                            Item {
                                id: tab

                                required property int index
                                required property string modelData
                                readonly property bool chosen: index === lists.currentIndex

                                width: tabs.width / 2
                                height: tabs.height

                                AppText {
                                    anchors.centerIn: parent
                                    text: tab.modelData
                                    color: tab.chosen ? Theme.title : Theme.hint
                                    font.pixelSize: 16
                                    font.bold: tab.chosen
                                }

                                Rectangle {
                                    visible: tab.chosen
                                    anchors.horizontalCenter: parent.horizontalCenter
                                    anchors.bottom: parent.bottom
                                    anchors.bottomMargin: 8
                                    width: 24
                                    height: 4
                                    radius: 2
                                    color: Theme.goldBottom
                                }

                                TapArea {
                                    objectName: tab.modelData
                                    onTapped: {
                                        body.align();
                                        lists.show(tab.index);
                                    }
                                }
                            }
                        }
                    }
                }

                VersionHeader {
                    id: head

                    width: parent.width
                    height: Math.max(body.smallest, body.largest - body.offset)
                    statusBar: page.statusBar
                    smallest: body.smallest
                    largest: body.largest
                    logic: page.logic
                }
            }

            NumberAnimation {
                id: toServers

                target: body.current
                property: "contentY"
                duration: 500
                easing.type: Easing.InOutQuad
            }

            Connections {
                function onServersWanted() {
                    const info = page.logic.showsLevels ? 158 : 0;
                    toServers.to = body.current.originY - body.current.topMargin + page.width * 9 / 16 + info;
                    toServers.start();
                }

                target: page.logic
            }
        }
    }
}
