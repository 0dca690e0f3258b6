// A tab whose page isn't there yet.
import QtQuick
import portal

Page {
    title: logic.title
    bar.showBack: false
    bar.ownBack: true

    EmptyView {
        anchors.centerIn: parent
        anchors.verticalCenterOffset: -45
        text: "这里正在布置，敬请期待"
    }
}
