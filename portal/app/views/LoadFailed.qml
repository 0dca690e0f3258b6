// In place of a page that couldn't be loaded.
import QtQuick
import portal

EmptyView {
    required property var logic

    visible: logic.status === PageLogic.Error
    text: "加载失败，请检查网络是否正常~"
    action: "重新加载"
    onTapped: logic.load()
}
