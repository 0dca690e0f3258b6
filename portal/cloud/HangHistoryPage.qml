// What a device did, run by run.
import QtQuick
import portal

PagedPage {
    id: page

    title: logic.title
    emptyText: "当前没有历史记录"
    endText: "没有更多啦~"
    list.pullDown: false

    delegate: Rectangle {
        id: row

        required property int index
        required property var model

        width: ListView.view.width
        height: 74 + (model.expanded ? 94 : 0)
        color: Theme.card

        TapArea {
            objectName: "run" + row.index
            once: true
            onTapped: page.logic.choose(row.index)
        }

        SkinImage {
            x: 14
            y: 15
            width: 44
            height: 44
            name: row.model.icon
        }

        Column {
            x: 68
            y: 17
            width: parent.width - x - 44
            spacing: 6

            AppText {
                width: parent.width
                text: row.model.title
                color: Theme.title
                elide: Text.ElideRight
            }

            AppText {
                width: parent.width
                text: row.model.time
                color: Theme.hint
                font.pixelSize: 11
                fontSizeMode: Text.HorizontalFit // last year's have the year
                minimumPixelSize: 8
            }
        }

        SkinImage {
            anchors.right: parent.right
            anchors.rightMargin: 14
            y: 29
            width: 16
            height: 16
            visible: row.model.report === 1
            name: !page.logic.unfolds ? "right" : row.model.expanded ? "arrow_up" : "arrow_down"
        }

        Loader {
            x: 16
            y: 74
            width: parent.width - 32
            height: 94
            active: row.model.expanded
            sourceComponent: row.model.loaded ? report : wait
        }

        Component {
            id: wait

            Item {
                Spinner {
                    anchors.centerIn: parent
                    width: 20
                    height: 20
                }
            }
        }

        Component {
            id: report

            Grid {
                id: cells

                // A long list of places has a line of its own.
                readonly property bool wide: App.estimateLineCount(Math.floor(width / 2 - 85), 12, row.model.places) > 1
                readonly property var places: ["map", "挂机地图:", row.model.places]
                readonly property var items: ["goods", "获得物品:", row.model.items]
                readonly property var gold: ["coin", "获得金币:", row.model.gold]
                readonly property var kills: ["kill", "击杀怪物:", row.model.kills]
                readonly property var levels: ["level", "实现升级:", row.model.levels]

                columns: 2
                rowSpacing: 10

                Repeater {
                    model: cells.wide ? [cells.places, null, cells.kills, cells.items, cells.levels, cells.gold] : [cells.places, cells.items, cells.kills, cells.gold, cells.levels]

                    Item {
                        id: cell

                        required property int index
                        required property var modelData

                        width: cells.width / 2
                        height: 16

                        Row {
                            visible: cell.modelData !== null
                            width: cells.wide && cell.index === 0 ? cells.width : parent.width
                            spacing: 4

                            SkinImage {
                                anchors.verticalCenter: parent.verticalCenter
                                width: 12
                                height: 12
                                name: cell.modelData ? "play_games/icon_cloud_games_expired_device_details_" + cell.modelData[0] : "right"
                            }

                            AppText {
                                id: label

                                width: 60
                                text: cell.modelData ? cell.modelData[1] : ""
                                color: Theme.hint
                                font.pixelSize: 12
                            }

                            AppText {
                                width: parent.width - 88
                                text: cell.modelData ? cell.modelData[2] : ""
                                font.pixelSize: 12
                                elide: Text.ElideRight
                            }
                        }
                    }
                }
            }
        }

        Rectangle {
            anchors.bottom: parent.bottom
            width: parent.width
            height: 1
            color: Theme.divider
        }
    }
}
