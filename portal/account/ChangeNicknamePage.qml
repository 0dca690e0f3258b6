import QtQuick
import portal

Page {
    id: page

    readonly property bool complete: !name.empty

    title: "修改昵称"
    loading: logic.busy
    bar.showBack: false
    trailing: GoldButton {
        objectName: "save"
        width: 52
        height: 26
        radius: 4
        fontSize: 14
        text: "保存"
        enabled: page.complete
        onTapped: page.logic.save(name.text)
    }

    AppText {
        parent: page.bar
        x: 16
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 12
        text: "取消"
        font.pixelSize: 16
    }

    Rectangle {
        width: parent.width
        height: 52
        y: 8
        color: Theme.card

        InputField {
            id: name

            objectName: "nameText"
            x: 16
            width: parent.width - 32
            height: parent.height
            limit: 12
            clears: true
            hint: activeFocus ? "" : page.logic.current
            onEdited: {
                if (text.includes(" "))
                    page.logic.warnOfBlank();
            }
            Component.onCompleted: {
                text = page.logic.current;
                forceActiveFocus();
            }
        }
    }
}
