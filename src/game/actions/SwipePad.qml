import QtQuick
import Dravelin.Game
import Dravelin.Table
import Dravelin.Ui

// The pad for quick reactions. At rest it hints at its four directions; under a finger they slide out.
Item {
    id: root

    // What a stroke to the right asks for.
    property bool raisesHand: false
    readonly property alias manager: swipes

    component Way: CardMarker {
        required property int direction
        required property point towards
        required property color tint
        readonly property bool chosen: swipes.candidate === direction
        property real distance: swipes.drawLine ? swipes.minSwipLength + Theme.gap : 5.5 * Theme.step

        middle: Qt.point(root.width / 2 + towards.x * distance, root.height / 2 + towards.y * distance)
        visible: true
        scale: chosen ? 1.3 : swipes.drawLine ? 1 : 0.75
        opacity: chosen || !swipes.drawLine ? 1 : 0.7
        color: chosen ? tint : swipes.drawLine ? Theme.page : "transparent"
        ink: chosen ? Theme.accentText : tint
        border.width: swipes.drawLine ? Theme.line : 0
        border.color: tint

        Behavior on distance { NumberAnimation { duration: Theme.calm; easing.type: Theme.easing } }
    }

    implicitWidth: TableMetrics.seat
    implicitHeight: TableMetrics.seat

    GamePlaySwipeManager { id: swipes; center: knob; btnLike: like; btnDislike: dislike }

    Item {
        anchors.fill: parent
        opacity: swipes.isPointerEnable ? 1 : Theme.disabledOpacity

        Rectangle {
            anchors.fill: parent
            radius: width / 2
            color: Theme.faded(Theme.page, 0.75)
            border.color: Theme.outline
            border.width: Theme.line
        }
        Rectangle {
            x: root.width / 2
            y: (root.height - height) / 2
            width: Math.min(Math.hypot(swipes.stroke.x, swipes.stroke.y), swipes.maxSwipLength)
            height: Theme.step
            visible: swipes.drawLine
            radius: height / 2
            color: Theme.faded(Theme.text, 0.35)
            transformOrigin: Item.Left
            rotation: Math.atan2(swipes.stroke.y, swipes.stroke.x) * 180 / Math.PI
        }
        Rectangle {
            id: knob
            anchors.centerIn: parent
            width: 5 * Theme.step
            height: width
            radius: width / 2
            color: swipes.drawLine ? Theme.accent : Theme.outline

            Icon { anchors.centerIn: parent; name: "open_with"; size: Theme.textSize }
        }
        Way { direction: GamePlaySwipeManager.Upwards; towards: Qt.point(0, -1); tint: Theme.success; iconName: "thumb_up" }
        Way { direction: GamePlaySwipeManager.Downwards; towards: Qt.point(0, 1); tint: Theme.danger; iconName: "thumb_down" }
        Way { direction: GamePlaySwipeManager.Leftwards; towards: Qt.point(-1, 0); tint: Theme.accent; iconName: "mood" }
        Way {
            direction: GamePlaySwipeManager.Rightwards
            visible: swipes.enableSwipeRight
            towards: Qt.point(1, 0)
            tint: Theme.independent
            iconName: root.raisesHand ? "pan_tool" : "flash_on"
        }
    }

    MouseArea {
        anchors.fill: parent
        preventStealing: true
        onPressed: mouse => swipes.PointerDown(Qt.point(mouse.x, mouse.y))
        onPositionChanged: mouse => swipes.PointerMoved(Qt.point(mouse.x, mouse.y))
        onReleased: mouse => swipes.PointerUp(Qt.point(mouse.x, mouse.y))
        onCanceled: swipes.PointerUpWithoutDetecct()
    }

    IconButton {
        id: like
        objectName: "like"
        x: root.width - 3 * Theme.step
        y: root.height - Theme.iconSize
        opacity: swipes.drawLine ? 0 : 1
        iconName: "thumb_up"
        iconSize: Theme.headingSize
        tint: Theme.success
        filled: true
        onClicked: swipes.SwipUp()
    }
    IconButton {
        id: dislike
        objectName: "dislike"
        x: root.width - like.x - width
        y: like.y
        opacity: like.opacity
        iconName: "thumb_down"
        iconSize: like.iconSize
        tint: Theme.danger
        filled: true
        onClicked: swipes.SwipDown()
    }
}
