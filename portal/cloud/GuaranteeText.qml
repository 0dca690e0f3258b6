// What a buyer agrees to.
import QtQuick
import portal

AppText {
    required property var logic

    horizontalAlignment: Text.AlignHCenter
    textFormat: Text.StyledText
    text: App.styled([["虚拟商品不支持退款， ", "#E02020"], ["购买前请认真阅读"]]) + "<a href=\"agreement\">《云挂机服务协议》</a>"
    linkColor: "#FCA000"
    lines: 1.5
    wrapMode: Text.Wrap
    onLinkActivated: logic.open("/protocol_screen", {
        index: 3
    })
}
