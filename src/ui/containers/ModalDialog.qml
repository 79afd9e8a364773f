import QtQuick
import Dravelin.Engine
import Dravelin.Ui

// A panel over a dimmed screen. Its owner answers `dismissed`, which the close button, the back key and a tap beside the
// panel send.
Item {
    id: root

    default property alias content: inner.data
    property alias buttons: buttonRow.data
    property alias title: heading.text
    property alias message: paragraph.text
    property string iconName
    property color tint: Theme.accent
    property bool dismissible: true
    property string closeText
    readonly property alias panel: card
    readonly property alias titleLabel: heading
    readonly property alias messageLabel: paragraph

    signal dismissed

    function dismiss() {
        if (dismissible)
            dismissed()
    }

    anchors.fill: parent

    PopupWindow {}
    Entrance { id: entrance }
    BackHandler { onBack: root.dismiss() }
    Rectangle { anchors.fill: parent; color: Theme.scrim; opacity: entrance.progress }
    InputBlocker { onClicked: root.dismiss() }
    UiModalFit { panel: card }

    Card {
        id: card
        // In the middle of what a keyboard leaves, as long as its beginning can be seen.
        readonly property real lift: Math.min(Stage.keyboardHeight, root.height - scale * height) / 2

        anchors.centerIn: parent
        anchors.verticalCenterOffset: (1 - entrance.progress) * Theme.margin - lift
        width: 76 * Theme.step
        height: column.height + 2 * Theme.margin
        radius: 2 * Theme.radius
        border.color: Theme.outline
        opacity: entrance.progress

        InputBlocker {}
        Column {
            id: column
            anchors.centerIn: parent
            width: parent.width - 2 * Theme.margin
            spacing: 3 * Theme.step

            IconBadge {
                anchors.horizontalCenter: parent.horizontalCenter
                visible: root.iconName !== ""
                name: root.iconName
                size: 13 * Theme.step
                color: root.tint
            }
            Heading { id: heading; width: parent.width; visible: text !== ""; centered: true; wrapMode: Text.Wrap }
            Paragraph { id: paragraph; width: parent.width; visible: text !== ""; centered: true; quiet: heading.visible }
            Column { id: inner; width: parent.width; spacing: Theme.gap }
            EvenRow { id: buttonRow; width: parent.width }
            // Moves behind the other buttons, since it gets its parent once they are there.
            Loader {
                parent: buttonRow
                active: root.closeText !== ""
                visible: active
                sourceComponent: QuietButton { text: root.closeText; onClicked: root.dismiss() }
            }
        }
    }
}
