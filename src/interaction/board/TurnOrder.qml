import QtQuick
import Dravelin.Interaction
import Dravelin.Ui

// An arrow that grows from seat to seat over the table, and then fades.
Item {
    id: root

    readonly property alias controller: order
    readonly property var legs: {
        let start = 0
        return order.points.slice(1).map((to, index) => {
            const from = order.points[index]
            const leg = {from, start, length: Math.hypot(to.x - from.x, to.y - from.y), angle: Math.atan2(to.y - from.y, to.x - from.x)}
            start += leg.length
            return leg
        })
    }
    readonly property var last: legs[legs.length - 1]
    property real progress
    readonly property real reach: last ? progress * (last.start + last.length) : 0
    readonly property var tip: legs.find(leg => reach <= leg.start + leg.length) ?? last

    function alongLeg(leg): real {
        return Math.max(0, Math.min(leg.length, reach - leg.start))
    }

    objectName: "turnOrder"
    visible: legs.length > 0

    InteractionTurnOrderView { id: order }
    SequentialAnimation {
        running: root.visible
        onFinished: order.Stop()

        PropertyAction { target: root; property: "opacity"; value: 0.85 }
        NumberAnimation { target: root; property: "progress"; from: 0; to: 1; duration: 1920 }
        NumberAnimation { target: root; property: "opacity"; to: 0; duration: 480 }
    }
    Repeater {
        model: root.legs

        Rectangle {
            required property var modelData

            x: modelData.from.x
            y: modelData.from.y - height / 2
            width: root.alongLeg(modelData)
            height: 2 * Theme.line
            transformOrigin: Item.Left
            rotation: modelData.angle * 180 / Math.PI
            antialiasing: true
            color: Theme.success
        }
    }
    Icon {
        readonly property real way: root.tip ? root.alongLeg(root.tip) : 0

        x: root.tip ? root.tip.from.x + way * Math.cos(root.tip.angle) - width / 2 : 0
        y: root.tip ? root.tip.from.y + way * Math.sin(root.tip.angle) - height / 2 : 0
        rotation: root.tip ? root.tip.angle * 180 / Math.PI : 0
        name: "play_arrow"
        color: Theme.success
    }
}
