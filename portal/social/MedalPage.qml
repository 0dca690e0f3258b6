import QtQuick
import portal

Page {
    id: page

    title: "我的勋章"
    bar.suffix: RulesMark {
        onTapped: page.logic.open("/user_medal_rule_screen")
    }

    Column {
        width: parent.width
        visible: page.logic.status === PageLogic.Success
        spacing: 8

        Repeater {
            model: page.logic.medals

            MedalCard {
                required property int index
                required property var modelData

                objectName: "medal" + index
                width: page.width
                medal: modelData
            }
        }
    }

    Spinner {
        anchors.centerIn: parent
        width: 30
        height: 30
        visible: page.logic.status === PageLogic.Loading
    }

    LoadFailed {
        anchors.horizontalCenter: parent.horizontalCenter
        y: 120
        logic: page.logic
    }
}
