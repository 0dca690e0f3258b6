// Groups on the left, the servers of the chosen one on the right.
import QtQuick
import portal

Item {
    id: panel

    required property var logic

    function reveal() {
        if (logic.server < 0)
            return;
        groups.positionViewAtIndex(logic.group, ListView.Contain);
        servers.positionViewAtIndex(logic.server, ListView.Center);
    }

    Component.onCompleted: reveal()

    Connections {
        function onGroupChosen() {
            servers.positionViewAtBeginning();
        }
        function onServerFound() {
            panel.reveal();
        }

        target: panel.logic
    }

    ListView {
        id: groups

        objectName: "groups"
        width: panel.width * 9 / 25
        height: parent.height
        model: panel.logic.groups
        boundsBehavior: Flickable.StopAtBounds
        clip: true

        delegate: Item {
            id: group

            required property int index
            required property string name
            readonly property bool chosen: index === panel.logic.group
            readonly property bool rolls: chosen && label.implicitWidth > label.width

            width: groups.width
            height: 46

            Rectangle {
                anchors.fill: parent
                color: group.chosen ? Theme.card : "transparent"
            }

            Rectangle {
                visible: group.chosen
                y: 12
                width: 4
                height: parent.height - 24
                radius: 2
                color: Theme.goldBottom
            }

            Loader {
                x: 14
                anchors.verticalCenter: parent.verticalCenter
                width: parent.width - 22
                sourceComponent: group.rolls ? rolling : null
            }

            Component {
                id: rolling

                Marquee {
                    text: group.name
                    color: Theme.title
                    font.pixelSize: 14
                    font.bold: true
                    pace: width
                }
            }

            AppText {
                id: label

                x: 14
                anchors.verticalCenter: parent.verticalCenter
                width: parent.width - 22
                visible: !group.rolls
                text: group.name
                color: group.chosen ? Theme.title : Theme.textSoft
                font.bold: group.chosen
                lines: 1.2
                wrapMode: Text.WrapAnywhere
                maximumLineCount: 2
                elide: Text.ElideRight
            }

            TapArea {
                objectName: "group" + group.index
                onTapped: panel.logic.chooseGroup(group.index)
            }
        }
    }

    Rectangle {
        anchors.fill: servers
        visible: groups.count > 0
        color: Theme.card
    }

    ListView {
        id: servers

        objectName: "servers"
        x: groups.width
        width: panel.width - x
        height: parent.height
        model: panel.logic.servers
        boundsBehavior: Flickable.StopAtBounds
        reuseItems: true
        cacheBuffer: 300
        clip: true

        delegate: ServerItem {
            width: servers.width
            logic: panel.logic
        }
    }

    LoadFailed {
        anchors.centerIn: parent
        logic: panel.logic
    }

    LoadingOverlay {
        loading: panel.logic.loading
        blocking: false
    }
}
