// One player's comment on a version.
import QtQuick
import portal

Item {
    id: item

    required property var comment // a UserCommentItem
    required property var logic // a CommentListLogic
    required property int row // in its list; -1 stands above it
    property bool showsVersion: false
    property bool showsDivider: true
    readonly property bool offShelf: comment.versionStatus === 0 && logic.isOffShelf(row) // it may also be unknown

    function countText(count) {
        if (count <= 0)
            return "点赞";
        if (count < 10000)
            return count.toString();
        const thousands = Math.floor(count / 1000);
        return (thousands % 10 ? (thousands / 10).toFixed(1) : Math.floor(count / 10000)) + "万";
    }

    implicitHeight: body.height + 40

    Column {
        id: body

        x: 16
        y: 20
        width: parent.width - 32
        spacing: 10

        Item {
            width: parent.width
            height: 38

            NetImage {
                id: face

                width: 36
                height: 36
                radius: 18
                placeholder: "head"
                error: "head"
                url: item.comment.headImg
            }

            Row {
                x: 46
                spacing: 6

                AppText {
                    width: Math.min(implicitWidth, item.width - 180)
                    text: item.comment.nickName
                    font.bold: true
                    elide: Text.ElideRight
                }

                SkinImage {
                    readonly property string folder: ["", "medal/pay/", "medal/pay/", "medal/game/", "medal/login/", ""][item.comment.billboardType] || ""

                    anchors.verticalCenter: parent.verticalCenter
                    visible: item.comment.billboardType > 0 && item.comment.grade > 0
                    width: 44
                    height: 16.5
                    name: folder + "comment/" + Math.max(1, item.comment.grade)
                }
            }

            Row {
                x: 46
                anchors.bottom: parent.bottom
                spacing: 2

                Repeater {
                    model: 5

                    SkinImage {
                        required property int index

                        anchors.verticalCenter: parent.verticalCenter
                        width: 10
                        height: 10
                        name: index < item.comment.scoreCode ? "comment_score_yes" : "comment_score_no"
                    }
                }

                AppText {
                    leftPadding: 6
                    text: "已玩 " + item.comment.gameLengthStr
                    color: Theme.hint
                    font.pixelSize: 10
                }
            }

            IconButton {
                objectName: "commentActions" + item.row
                visible: item.comment.mine
                anchors.right: parent.right
                width: 20
                height: 20
                throttle: 2000
                name: "comment_item_edit"
                onTapped: item.logic.showActions(item.row)
            }
        }

        FoldingText {
            objectName: "comment" + item.row
            width: parent.width
            text: item.comment.content
            expanded: item.comment.expanded
            onUnfolded: item.logic.unfold(item.row)
        }

        Rectangle {
            visible: item.showsVersion
            width: parent.width
            height: 74
            radius: 8
            color: Theme.sunken

            NetImage {
                x: 10
                y: 10
                width: 96
                height: 54
                radius: 4
                url: item.comment.versionHeaderImage
            }

            AppText {
                x: 118
                y: 16
                width: parent.width - x - 50
                text: item.comment.versionName
                color: item.offShelf ? "#979797" : Theme.title
                font.bold: true
                elide: Text.ElideRight
            }

            AppText {
                x: 118
                y: 40
                width: parent.width - x - 12
                text: (item.comment.versionLabelList || []).join(" · ")
                color: item.offShelf ? "#979797" : Theme.textSoft
                font.pixelSize: 12
                elide: Text.ElideRight
            }

            AppText {
                visible: item.offShelf
                anchors.right: parent.right
                anchors.rightMargin: 8
                y: 6
                text: "已下架"
                color: Theme.warning
                font.pixelSize: 11
                font.bold: true
            }

            TapArea {
                objectName: "version" + item.row
                onTapped: item.logic.openVersion(item.row)
            }
        }

        Item {
            width: parent.width
            height: 18

            AppText {
                anchors.verticalCenter: parent.verticalCenter
                text: item.comment.contentTimeStr + " " + item.comment.ipProvince
                color: Theme.hint
                font.pixelSize: 12
            }

            SkinImage {
                anchors.right: count.left
                anchors.rightMargin: 4
                anchors.verticalCenter: parent.verticalCenter
                width: 16
                height: 16
                name: item.comment.like ? "ic_version_comment_liked" : "ic_version_comment_like"
            }

            AppText {
                id: count

                objectName: "likes" + item.row
                anchors.right: parent.right
                anchors.verticalCenter: parent.verticalCenter
                width: 36
                text: item.countText(item.comment.likeNumber)
                color: item.comment.like ? Theme.link : Theme.hint
                font.pixelSize: 12
            }
        }
    }

    Item {
        anchors.right: parent.right
        anchors.bottom: parent.bottom
        width: 90
        height: 44

        TapArea {
            objectName: "like" + item.row
            throttle: 2000
            onTapped: item.logic.like(item.row)
        }
    }

    Rectangle {
        visible: item.showsDivider
        x: 16
        anchors.bottom: parent.bottom
        width: parent.width - 32
        height: 1
        color: Theme.divider
    }
}
