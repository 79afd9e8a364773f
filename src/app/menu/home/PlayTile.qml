import QtQuick
import QtQuick.Templates as T
import Dravelin.Ui

// One way into a game, with its price in keys and a lock for when the backend has switched it off.
T.Button {
    id: root

    property string iconName
    property string detail
    property color tint: Theme.accent
    property bool leading: false
    readonly property alias price: priceChip
    readonly property alias lock: lockMark
    readonly property color ink: leading && enabled ? Theme.accentText : Theme.text

    implicitHeight: (leading ? 19 : 23) * Theme.step
    focusPolicy: Qt.TabFocus
    hoverEnabled: Application.styleHints.useHoverEffects
    scale: down ? 0.97 : 1

    Behavior on scale { NumberAnimation { duration: Theme.quick; easing.type: Theme.easing } }

    background: Card {
        readonly property color ground: !root.enabled ? Theme.page : root.leading ? root.tint : Theme.panel

        radius: 1.5 * Theme.radius
        color: root.hovered ? Qt.lighter(ground, 1.1) : ground
        border.color: Theme.faded(root.tint, 0.45)
        border.width: Theme.line
    }
    contentItem: Item {
        opacity: root.enabled ? 1 : Theme.disabledOpacity

        IconBadge {
            id: badge
            anchors { left: parent.left; top: parent.top; margins: root.leading ? Theme.margin : Theme.gap }
            name: root.iconName
            size: root.leading ? Theme.touch : 9 * Theme.step
            color: root.leading ? root.ink : root.tint
        }
        Column {
            anchors {
                left: root.leading ? badge.right : parent.left
                right: root.leading ? priceChip.left : parent.right
                bottom: parent.bottom
                margins: 3 * Theme.step
                bottomMargin: root.leading ? (root.height - height) / 2 : Theme.gap
            }

            Heading { width: parent.width; text: root.text; size: root.leading ? Theme.titleSize : Theme.headingSize; color: root.ink }
            PlainLabel { width: parent.width; text: root.detail; size: Theme.remarkSize; color: Theme.faded(root.ink, 0.75) }
        }
        CurrencyChip {
            id: priceChip
            anchors { right: parent.right; rightMargin: badge.anchors.margins; verticalCenter: badge.verticalCenter }
            kind: CurrencyChip.Key
            color: Theme.page
            visible: !lockMark.visible
        }
    }

    IconBadge {
        id: lockMark
        anchors { right: parent.right; top: parent.top; margins: badge.anchors.margins }
        visible: false
        name: "lock"
        size: badge.size
        color: Theme.text
    }
    FocusRing { visible: root.visualFocus }
}
