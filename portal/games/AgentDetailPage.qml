// An agent's servers and editions, under a head with what can be done there.
import QtQuick
import portal

Rectangle {
    id: page

    required property var logic

    color: Theme.page

    PictureBox {
        id: head

        z: 1
        width: parent.width
        height: 91
        name: "profile_top_bg"

        IconButton {
            objectName: page.logic.isHome ? "notices" : "back"
            x: 16
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 9
            width: 28
            height: 28
            fit: "contain"
            name: page.logic.isHome ? "notice/notice" : "back"
            onTapped: page.logic.isHome ? page.logic.showNotices() : page.logic.close()
        }

        AppText {
            objectName: "title"
            anchors.horizontalCenter: parent.horizontalCenter
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 11
            width: Math.min(implicitWidth, parent.width - 2 * Math.max(56, actions.width + 24))
            text: page.logic.title
            color: Theme.title
            font.pixelSize: 18
            elide: Text.ElideRight
        }

        Loader {
            id: actions

            anchors.right: parent.right
            anchors.rightMargin: 16
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 9
            active: frame.passed
            sourceComponent: Row {
                spacing: 14

                Loader {
                    active: page.logic.hasTradingShop
                    visible: active
                    sourceComponent: IconButton {
                        objectName: "shop"
                        width: 28
                        height: 28
                        fit: "contain"
                        throttle: 2000
                        name: "agent_detail_cbg"
                        onTapped: page.logic.openShop()
                    }
                }

                IconButton {
                    objectName: "follow"
                    width: 28
                    height: 28
                    fit: "contain"
                    throttle: 2000
                    name: page.logic.follow.followed ? "agent_detail_collected_vertical" : "agent_detail_not_collect_vertical"
                    onTapped: page.logic.follow.toggle()
                }
            }
        }
    }

    NextFrame {
        id: frame
    }

    Loader {
        anchors.fill: parent
        anchors.topMargin: head.height
        active: frame.passed
        sourceComponent: Item {
            EditionTabs {
                id: tabs

                width: parent.width
                height: visible ? 47 : 0
                visible: page.logic.hasTabs
                editions: page.logic.editions
                current: page.logic.current
                onChosen: index => pages.show(index)
            }

            TabPages {
                id: pages

                objectName: "agentPages"
                anchors.fill: parent
                anchors.topMargin: tabs.height
                pages: page.logic.pages // the same ones keep what they show
                onCurrentIndexChanged: {
                    if (currentIndex >= 0)
                        page.logic.current = currentIndex;
                }

                delegate: LazyTab {
                    id: side

                    sourceComponent: index === 0 ? servers : edition

                    Component {
                        id: servers

                        ServerListPanel {
                            logic: page.logic.servers
                        }
                    }

                    Component {
                        id: edition

                        VersionProfile {
                            logic: page.logic.edition(side.index - 1)
                            onServersWanted: pages.show(0)
                        }
                    }
                }
            }
        }
    }

    LoadingOverlay { // before the tabs are known; then the list shows its own
        loading: page.logic.status === PageLogic.Loading
        blocking: false
    }
}
