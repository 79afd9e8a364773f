import QtQuick
import QtQuick.Layouts
import Dravelin.Ui

PlainButton {
    id: root

    property string detail
    property string iconName
    property color tint: Theme.accent
    property bool chevron: false
    property bool highlighted: false
    property alias leading: start.data
    default property alias trailing: end.data
    readonly property alias titleLabel: title

    width: parent ? parent.width : 0
    implicitHeight: Math.max(Theme.touch, implicitContentHeight + topPadding + bottomPadding)
    horizontalPadding: Theme.gap
    verticalPadding: Theme.gap
    hoverEnabled: Application.styleHints.useHoverEffects
    opacity: enabled ? 1 : Theme.disabledOpacity

    background: Card {
        raised: root.down || root.highlighted
        border.color: root.highlighted ? root.tint : root.hovered ? Theme.outline : Theme.raised
    }
    contentItem: RowLayout {
        spacing: Theme.gap

        IconBadge { visible: root.iconName !== ""; name: root.iconName; color: root.tint }
        Row { id: start; visible: children.length > 0; spacing: Theme.step }
        ColumnLayout {
            spacing: 0

            PlainLabel { id: title; Layout.fillWidth: true; text: root.text; bold: true }
            PlainLabel {
                id: remark
                Layout.fillWidth: true
                visible: text !== ""
                text: root.detail
                size: Theme.remarkSize
                quiet: true
            }
        }
        Row {
            id: end
            Layout.preferredWidth: visibleChildren.length > 0 ? implicitWidth : 0
            visible: children.length > 0
            spacing: Theme.step
        }
        Icon { visible: root.chevron; name: "chevron_left"; color: Theme.quietText }
    }
}
