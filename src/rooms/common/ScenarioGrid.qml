import QtQuick
import Dravelin.Rooms
import Dravelin.Ui

// The scenarios that `choices` offers, as cells.
Grid {
    id: root

    required property NewScenarioLobbyExtensions choices

    width: parent.width
    columns: 4
    spacing: Theme.step

    Repeater {
        model: root.choices.cells

        PlainButton {
            id: cell

            required property var record

            objectName: "scenario" + record.id
            width: (root.width - (root.columns - 1) * root.spacing) / root.columns
            height: emblem.height + Theme.iconSize + Theme.gap
            checkable: true
            checked: record.isOn
            autoExclusive: !root.choices.multiple
            scale: down ? 0.97 : 1
            onToggled: root.choices.Choose(record.id, checked)

            background: Card {
                id: card
                raised: cell.checked
                border.width: Theme.line
                border.color: cell.checked ? Theme.accent : Theme.raised
            }

            ScenarioEmblem {
                id: emblem
                anchors { horizontalCenter: parent.horizontalCenter; top: parent.top; topMargin: Theme.gap }
                width: Theme.touch
                scenario: cell.record.id
                ground: card.color
                dimmed: !cell.checked && !cell.autoExclusive
            }
            PlainLabel {
                anchors { left: parent.left; right: parent.right; top: emblem.bottom; bottom: parent.bottom; leftMargin: Theme.step; rightMargin: Theme.step }
                text: cell.record.name
                size: Theme.remarkSize
                bold: true
                centered: true
                color: cell.checked ? Theme.accent : Theme.quietText
            }
        }
    }
}
