import QtQuick
import portal

Page {
    id: page

    readonly property var samples: ["http://gallery.invalid/1", "http://gallery.invalid/2", "http://gallery.invalid/3"]

    title: "共用控件"
    loading: logic.covered

    trailing: TextButton {
        objectName: "theme"
        inset: 2
        text: Theme.dark ? "浅色" : "深色"
        color: Theme.link
        onTapped: page.logic.switchTheme()
    }

    component Section: Column {
        property alias title: heading.text

        width: parent.width
        spacing: 10

        AppText {
            id: heading

            color: Theme.hint
            font.pixelSize: 12
        }
    }

    Flickable {
        objectName: "scroll"
        anchors.fill: parent
        contentHeight: sections.height + 40

        Column {
            id: sections

            x: 16
            y: 12
            width: parent.width - 32
            spacing: 18

            Section {
                title: "滚动公告"

                Rectangle {
                    width: parent.width
                    height: 36
                    radius: 8
                    color: Theme.cardWarm

                    Ticker {
                        anchors.fill: parent
                        anchors.margins: 6
                        anchors.leftMargin: 12
                        entries: ["恭喜【小棠】获得 500 积分", "新区【浮灯二区】今日 10:00 开启，晚上一起到灯河边放灯，看谁的灯漂得最远", "签到七天可领取月卡"]
                    }
                }

                NoticeTicker {
                    visible: count > 0
                    width: parent.width
                }

                Rectangle { // it lies on pictures
                    width: parent.width
                    height: 40
                    radius: 8
                    color: Theme.notice

                    AutoPager {
                        anchors.centerIn: parent
                        entries: ["玩家 138****0001 获得 50 元", "玩家 159****0002 获得 20 元"]
                    }
                }

                Marquee {
                    width: parent.width
                    color: Theme.text
                    text: "这一行文字会一直向左滚动，直到全部显示完毕，然后停一会儿再从头开始。"
                }
            }

            Section {
                title: "图片"

                Pager {
                    width: parent.width
                    height: width * 9 / 21
                    entries: page.samples
                    dots: true

                    delegate: NetImage {
                        required property string modelData

                        width: parent ? parent.width : 0
                        height: parent ? parent.height : 0
                        radius: 10
                        url: modelData
                    }
                }

                Row {
                    spacing: 10

                    NetImage {
                        width: 72
                        height: 72
                        radius: 36
                        url: "http://gallery.invalid/7"

                        TapArea {
                            onTapped: page.logic.pictures(page.samples)
                        }
                    }

                    NetImage {
                        width: 72
                        height: 72
                        radius: 10
                        url: "http://gallery.invalid/broken"
                    }

                    SkinImage {
                        width: 72
                        height: 72
                        name: "not_drawn_yet"
                    }

                    PlayOnce {
                        width: 72
                        height: 72
                        name: "bonus_points/prize_get_success_icon"
                    }
                }

                Row {
                    spacing: 10

                    PictureCarousel {
                        width: 174
                        height: 98
                        entries: page.samples.concat("assets/images/ad_picture_error.png")
                    }

                    NetImage {
                        objectName: "movie"
                        width: 98
                        height: 98
                        radius: 10
                        url: "http://gallery.invalid/moving.gif"
                    }
                }
            }

            Section {
                title: "按钮与标签"

                Row {
                    spacing: 10

                    GoldButton {
                        width: 110
                        text: "立即兑换"
                    }

                    GoldButton {
                        width: 110
                        text: "积分不足"
                        enabled: false
                    }

                    GoldButton {
                        width: 110
                        text: "再想想"
                        colors: [Theme.card]
                        textColor: Theme.text
                        borderColor: Theme.border
                    }
                }

                SegmentTabs {
                    objectName: "tabs"
                    labels: ["今日开服", "即将开服", "历史"]
                    selected: page.logic.tab
                    onChosen: index => page.logic.tab = index
                }

                Row {
                    spacing: 8

                    LabelChip {
                        text: "推荐"
                    }

                    LabelChip {
                        text: "双人"
                        border.color: Theme.link
                        textColor: Theme.link
                    }

                    SelectMark {
                        anchors.verticalCenter: parent.verticalCenter
                    }

                    SelectMark {
                        anchors.verticalCenter: parent.verticalCenter
                        selected: true
                    }

                    ScoreBar {
                        anchors.verticalCenter: parent.verticalCenter
                        width: 90
                        score: 3.5
                    }
                }

                Row {
                    spacing: 20

                    IconButton {
                        objectName: "iconButton"
                        anchors.verticalCenter: parent.verticalCenter
                        width: 24
                        height: 24
                        name: "back"
                        onTapped: page.logic.toast(false)
                    }

                    TopRuleBar {
                        width: 200

                        AppText {
                            anchors.centerIn: parent
                            text: "查看更多"
                            color: Theme.link
                        }
                    }
                }

                ProgressStrip {
                    width: parent.width
                    value: 0.6
                }
            }

            Section {
                title: "弹窗与提示" + (page.logic.answer === "" ? "" : "：" + page.logic.answer)

                Grid {
                    columns: 3
                    spacing: 8

                    Repeater {
                        model: [
                            ["询问", () => page.logic.ask(0)],
                            ["标题弹窗", () => page.logic.ask(1)],
                            ["长文弹窗", () => page.logic.ask(2)],
                            ["底部提示", () => page.logic.toast(false)],
                            ["居中提示", () => page.logic.toast(true)],
                            ["底部弹层", () => page.logic.sheet()],
                            ["加载遮罩", () => page.logic.cover()],
                            ["忙碌", () => page.logic.busy()],
                            ["悬浮提示", () => page.logic.floatPicture(40, 300)],
                        ]

                        GoldButton {
                            required property var modelData

                            objectName: modelData[0]
                            width: (sections.width - 16) / 3
                            height: 36
                            radius: 8
                            fontSize: 14
                            weight: Font.Normal
                            colors: [Theme.card]
                            textColor: Theme.text
                            borderColor: Theme.border
                            text: modelData[0]
                            onTapped: modelData[1]()
                        }
                    }
                }
            }

            Section {
                title: "列表与空白页"

                GoldButton {
                    objectName: "longList"
                    width: parent.width
                    text: "三百张卡片（需要登录）"
                    onTapped: page.logic.open("/gallery_list_screen")
                }

                GoldButton {
                    objectName: "hallList"
                    width: parent.width
                    text: "大厅样式的列表"
                    onTapped: page.logic.open("/gallery_list_screen", {
                        hall: true
                    })
                }

                EmptyView {
                    width: parent.width
                    text: "暂无游戏记录"
                    action: "去看看"
                }
            }

            Section {
                title: "登录页"

                LoginTopBar {
                    width: parent.width
                    action: "没有账号？立即注册>"
                }

                LoginTitle {
                    title: "登录"
                    subtitle: "账号登录后能使用更多服务内容"
                }
            }
        }
    }
}
