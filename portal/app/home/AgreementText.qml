import QtQuick
import portal

Text {
    id: view

    required property var logic

    objectName: "agreement"
    visible: logic.shown
    height: visible ? implicitHeight : 0
    wrapMode: Text.Wrap
    textFormat: Text.StyledText
    color: Theme.dialogText
    linkColor: Theme.dialogGold
    font.pixelSize: 13
    lineHeight: 1.5
    text: "您在使用本产品或服务前，请认真阅读并充分理解相关用户条款、平台规则及隐私政策，当您点击同意相关条款，并开始使用产品或服务，即表示您已理解并同意该条款。您可阅读" + "<a href='service'>《游戏用户服务协议》</a>、<a href='privacy'>《隐私协议》</a>和<a href='sdk'>《第三方SDK目录》</a>" + "了解详情，如您同意，请点击“同意并继续”开始接受我们的服务。"
    onLinkActivated: link => logic.openLink(link)
}
