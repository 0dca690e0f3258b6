// The tick that agrees to the documents, which open from their names.
import QtQuick
import portal

Item {
    id: row

    required property var logic
    property bool ticked: false

    width: parent ? parent.width : 0
    height: Math.max(tick.height, text.height)

    TapArea {
        objectName: "agree"
        once: true
        onTapped: {
            App.dropFocus();
            row.ticked = !row.ticked;
            row.logic.agreed = row.ticked;
        }
    }

    SkinImage {
        id: tick

        width: 18
        height: 18
        name: row.ticked ? "checkbox_selected" : "checkbox"
    }

    Text {
        id: text

        function link(index, name) {
            return '<a href="' + index + '" style="color:' + Theme.loginTitle + '">《' + name + '》</a>';
        }

        anchors.left: tick.right
        anchors.leftMargin: 8
        anchors.right: parent.right
        textFormat: Text.StyledText
        wrapMode: Text.Wrap
        lineHeight: 1.3
        font.pixelSize: 13
        color: Theme.loginHint
        linkColor: Theme.loginTitle
        text: "我已详细阅读并同意" + link(0, "服务条款") + link(1, "隐私政策") + "和" + link(2, "第三方SDK目录")
        onLinkActivated: index => row.logic.openAgreement(Number(index))
    }
}
