import QtQuick
import portal

Page {
    id: page

    title: "风云榜"
    bar.suffix: RulesMark {
        onTapped: page.logic.open("/user_rank_rule_screen")
    }

    Row {
        id: tabs

        width: parent.width
        height: 44

        Repeater {
            model: ["土豪榜(周)", "土豪榜", "游戏榜", "签到榜"]

            Item {
                id: tab

                required property int index
                required property string modelData
                readonly property bool chosen: index === boards.currentIndex

                width: tabs.width / 4
                height: tabs.height

                AppText {
                    anchors.centerIn: parent
                    text: tab.modelData
                    color: tab.chosen ? Theme.title : Theme.textSoft
                    font.pixelSize: 15
                    font.bold: tab.chosen
                }

                SkinImage {
                    visible: tab.chosen
                    anchors.horizontalCenter: parent.horizontalCenter
                    anchors.bottom: parent.bottom
                    width: 28
                    height: 6
                    name: "player_rank_title_line"
                }

                TapArea {
                    objectName: "rank" + tab.index
                    onTapped: {
                        if (tab.index < boards.count)
                            boards.positionViewAtIndex(boards.currentIndex = tab.index, ListView.Beginning);
                    }
                }
            }
        }
    }

    TabPages {
        id: boards

        anchors.fill: parent
        anchors.topMargin: tabs.height
        highlightMoveDuration: 0
        pages: page.logic.boards

        delegate: RankBoardView {
            required property int index
            required property var modelData

            width: boards.width
            height: boards.height
            logic: page.logic
            board: modelData
            totalLabel: ["", "", "累计游戏", "累计签到"][index] || ""
        }
    }

    SkinImage {
        objectName: "unranked"
        anchors.horizontalCenter: parent.horizontalCenter
        y: 164
        visible: page.logic.status === PageLogic.Success && boards.count === 0
        width: 112
        height: 105.5
        name: "not_has_rank"
    }

    Spinner {
        anchors.centerIn: parent
        width: 30
        height: 30
        visible: page.logic.status === PageLogic.Loading
    }

    LoadFailed {
        anchors.horizontalCenter: parent.horizontalCenter
        y: 164
        logic: page.logic
    }
}
