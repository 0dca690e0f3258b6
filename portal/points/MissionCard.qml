// A mission in the hall or among what a search found, whose word is marked.
import QtQuick
import portal

Item {
    id: card

    required property int index
    required property var model // a MissionSummary
    property string keyword

    signal tapped

    // The text with the first place of the keyword in another colour.
    function marked(text, before) {
        const at = keyword === "" ? -1 : text.indexOf(keyword);
        if (at < 0)
            return App.styled([[before + text]]);
        return App.styled([[before + text.substring(0, at)], [keyword, Theme.price.toString()], [text.substring(at + keyword.length)]]);
    }

    width: ListView.view ? ListView.view.width : 0
    height: 92 + line.y

    Rectangle {
        x: 16
        width: parent.width - 32
        height: parent.height - 12
        radius: 8
        color: Theme.card

        AppText {
            id: title

            x: 12
            y: 12
            width: Math.min(implicitWidth, (parent.width - 24) * 0.55)
            text: card.marked(card.model.groupName, "")
            textFormat: Text.StyledText
            color: Theme.title
            font.pixelSize: 15
            font.weight: Font.DemiBold
            elide: Text.ElideRight
        }

        Flow {
            id: labels

            anchors.left: title.right
            anchors.leftMargin: 8
            anchors.right: parent.right
            anchors.rightMargin: 12
            y: 14
            spacing: 5

            Repeater {
                model: card.model.labelName

                LabelChip {
                    required property string modelData

                    height: 17
                    radius: 3
                    inset: 5
                    fontSize: 10
                    text: modelData
                    textColor: Theme.textSoft
                }
            }
        }

        Rectangle {
            id: line

            x: 12
            y: Math.max(42, labels.y + labels.height + 11)
            width: parent.width - 24
            height: 0.5
            color: Theme.divider
        }

        Column {
            x: 12
            anchors.top: line.bottom
            anchors.topMargin: 9.5
            width: parent.width - 120
            spacing: 5

            AppText {
                width: parent.width
                text: card.marked(card.model.serverName, "体验 ")
                textFormat: Text.StyledText
                font.pixelSize: 13
                elide: Text.ElideRight
            }

            AppText {
                objectName: "taken" + card.index
                text: "已领取(" + card.model.receivedRewardNumber + "/" + card.model.rewardNumber + ")"
                color: Theme.hint
                font.pixelSize: 11
            }

            AppText {
                width: parent.width
                text: "奖励：" + card.model.rewardDetail
                color: Theme.price
                font.pixelSize: 12
                elide: Text.ElideRight
            }
        }

        GoldButton {
            readonly property bool open: card.model.status === 2

            objectName: "missionState" + card.index
            visible: card.model.status >= 1 && card.model.status <= 4
            anchors.right: parent.right
            anchors.rightMargin: 12
            anchors.top: line.bottom
            anchors.topMargin: 25
            width: 80
            height: 30
            fontSize: 13
            weight: Font.Normal
            colors: open ? ["#FDA13C", "#F4702A"] : [Theme.sunken]
            textColor: open ? "#FFFFFF" : Theme.hint
            text: ["即将开始", "立即参与", "已参与", "已参与"][card.model.status - 1] || ""
            onTapped: card.tapped()
        }

        TapArea {
            objectName: "mission" + card.index
            z: -1
            onTapped: card.tapped()
        }
    }
}
