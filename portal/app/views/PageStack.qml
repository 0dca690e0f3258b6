// A tab of the main screen: its own page, and over it those that were opened inside the tab.
import QtQuick

Item {
    id: stack

    property Item above: null // the first page over the tab's own; the router sets it
    readonly property Item root: holder

    clip: true

    Item {
        id: holder

        width: stack.width
        height: stack.height
        visible: !stack.above || stack.above.away > 0
        onChildrenChanged: {
            if (children.length > 0)
                children[0].anchors.fill = holder;
        }
        x: stack.above && stack.above.kind === 0 ? (stack.above.away - 1) * width * 0.3 : 0
    }
}
