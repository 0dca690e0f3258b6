// Help under a header that folds together while the page scrolls.
import QtQuick
import portal

Rectangle {
    id: page

    required property var logic
    readonly property real offset: Math.max(0, Math.min(193, view.contentY))
    readonly property real folded: offset / 193
    readonly property color highlight: "#E06A10"

    color: Theme.page

    Flickable {
        id: view

        objectName: "help"
        anchors.fill: parent
        anchors.bottomMargin: 76
        contentHeight: rows.y + rows.height + 19
        boundsBehavior: Flickable.StopAtBounds

        Column {
            id: rows

            y: 296
            width: parent.width
            spacing: 0

            Rectangle {
                x: 16
                width: parent.width - 32
                height: faq.height + 32
                radius: 8
                color: Theme.card

                Column {
                    id: faq

                    x: 16
                    y: 16
                    width: parent.width - 32
                    spacing: 12

                    AppText {
                        text: "常见问题"
                        color: Theme.title
                        font.pixelSize: 16
                        font.bold: true
                    }

                    Row {
                        spacing: 8

                        Repeater {
                            model: page.logic.categories

                            LabelChip {
                                id: tab

                                required property int index
                                required property string modelData
                                readonly property bool on: index === page.logic.category

                                objectName: "category" + index
                                height: 24
                                radius: 4
                                inset: 7
                                fontSize: 12
                                text: modelData
                                textColor: on ? "#FFFFFF" : Theme.textSoft
                                color: on ? page.highlight : Theme.sunken

                                TapArea {
                                    anchors.topMargin: -8
                                    anchors.bottomMargin: -8
                                    onTapped: page.logic.selectCategory(tab.index)
                                }
                            }
                        }
                    }

                    Column {
                        width: parent.width

                        Repeater {
                            id: questions

                            model: page.logic.questions

                            Column {
                                id: question

                                required property int index
                                required property var model

                                width: faq.width

                                Item {
                                    width: parent.width
                                    height: 44

                                    AppText {
                                        anchors.verticalCenter: parent.verticalCenter
                                        width: parent.width - 28
                                        text: question.model.title
                                        font.weight: question.model.expanded ? Font.Bold : Font.Normal
                                        elide: Text.ElideRight
                                    }

                                    SkinImage {
                                        anchors.right: parent.right
                                        anchors.verticalCenter: parent.verticalCenter
                                        width: 16
                                        height: 16
                                        name: question.model.expanded ? "arrow_up" : "arrow_down"
                                    }

                                    TapArea {
                                        objectName: "question" + question.index
                                        once: true
                                        onTapped: page.logic.toggle(question.index)
                                    }
                                }

                                Repeater {
                                    model: question.model.expanded ? question.model.lines : []

                                    LinkText {
                                        required property int index
                                        required property var modelData

                                        objectName: "answer" + question.index + "." + index
                                        width: question.width
                                        bottomPadding: modelData.spaced ? 8 : 0
                                        words: modelData.text
                                        link: modelData.link
                                        linkTaps: true
                                        color: Theme.textSoft
                                        font.pixelSize: 12
                                        lines: 1.3
                                        onTapped: page.logic.copyLink(modelData.link)
                                    }
                                }

                                Rectangle {
                                    visible: question.model.expanded === true && question.index < questions.count - 1
                                    width: parent.width
                                    height: 1
                                    color: Theme.divider
                                }
                            }
                        }
                    }
                }
            }

            AppText {
                x: 16
                topPadding: 16
                width: parent.width - 32
                text: "※根据国家法律规定，游戏产品适合18岁以上用户使用，未实名用户请在个人资料实名认证处认证，只有实名满18岁的用户，才能享受正常的游戏体验和充值服务！"
                color: Theme.hint
                font.pixelSize: 10
                lines: 1.5
                wrapMode: Text.Wrap
            }
        }
    }

    Item {
        parent: view // though it lies over what scrolls: a drag may begin on its buttons
        width: parent.width
        height: 284 - page.offset
        clip: true

        GradientShape {
            width: parent.width
            height: 200 - Math.min(page.offset, 109)
            colors: Theme.dark ? ["#3B2C1E", "#1D1814"] : ["#FFD9A0", "#FFEFD6"]
        }

        SkinImage {
            anchors.right: parent.right
            anchors.rightMargin: 27
            y: 30
            width: 164
            height: 164
            opacity: Math.max(0, 1 - 1.5 * page.folded)
            name: "bg_help_and_feedback_title"
        }

        AppText {
            id: title

            x: 16 + ((parent.width - width) / 2 - 16) * page.folded
            y: 99 - 37 * page.folded
            text: "帮助与反馈"
            color: Theme.title
            font.pixelSize: 18
            font.bold: true
        }

        Column {
            x: 16
            y: 126.5
            opacity: Math.max(0, 1 - 2 * page.folded)
            spacing: 5

            AppText {
                text: "365天 × 全方位服务"
                font.pixelSize: 12
                lines: 1.1
            }

            Rectangle {
                id: badge

                width: hours.width + 12
                height: 18
                radius: 8
                color: page.highlight

                Repeater { // square at two of its corners
                    model: 2

                    Rectangle {
                        required property int index

                        x: index === 0 ? badge.width - width : 0
                        y: index === 0 ? 0 : badge.height - height
                        width: 8
                        height: 8
                        color: badge.color
                    }
                }

                AppText {
                    id: hours

                    anchors.centerIn: parent
                    text: "在线时间：9:00-24:00"
                    color: "#FFFFFF"
                    font.pixelSize: 12
                    font.bold: true
                }
            }
        }

        Rectangle {
            x: 16
            anchors.bottom: parent.bottom
            width: parent.width - 32
            height: 117
            radius: 8
            color: Theme.card
            opacity: Math.max(0, 1 - 1.8 * page.folded)
            visible: opacity > 0

            AppText {
                x: 16
                y: 16
                text: "自助服务"
                color: Theme.title
                font.bold: true
            }

            Row {
                x: 16
                y: 43
                width: parent.width - 32
                spacing: (width - 4 * 60) / 3

                Repeater {
                    model: ["account_appeal", "feedback", "service"].concat(page.logic.hasOfficialAccount ? ["wechat"] : [])

                    IconButton {
                        required property string modelData

                        objectName: modelData
                        width: 60
                        height: 60
                        fit: "contain"
                        throttle: 2000
                        name: "ic_help_and_feedback_" + modelData
                        onTapped: {
                            if (modelData === "account_appeal")
                                page.logic.appeal();
                            else if (modelData === "wechat")
                                page.logic.showOfficialAccount();
                            else
                                page.logic.open(modelData === "feedback" ? "/feedback_start_screen" : "/custom_service_screen");
                        }
                    }
                }
            }
        }

        IconButton {
            objectName: "back"
            x: 16
            y: 54
            width: 28
            height: 28
            name: "back"
            onTapped: page.logic.close()
        }
    }

    Rectangle {
        anchors.bottom: parent.bottom
        width: parent.width
        height: 76
        color: Theme.page

        GoldButton {
            objectName: "give"
            x: 16
            y: 14
            width: parent.width - 32
            height: 46
            text: "我要反馈"
            onTapped: page.logic.open("/feedback_start_screen")
        }
    }
}
