import QtQuick
import QtQuick.Layouts
import Dravelin.Interaction
import Dravelin.Ui

// One setting: what it is, its value, and at the end the switch that gives the room a value of its own.
Card {
    id: root

    required property var record
    required property NewScenarioRoomSettingsPanel settings
    readonly property bool isOpen: settings.isEditable && record.UseRoomValue

    height: Math.max(names.height, Theme.touch) + 2 * Theme.step
    border.color: record.UseRoomValue ? Theme.accent : Theme.raised

    RowLayout {
        anchors { fill: parent; leftMargin: Theme.gap; rightMargin: Theme.gap }
        spacing: Theme.gap

        Column {
            id: names
            Layout.fillWidth: true
            spacing: Theme.step / 2

            Paragraph { width: parent.width; text: root.record.Title }
            Paragraph {
                width: parent.width
                text: root.record.Constraint ? root.record.Source + "، " + root.record.Constraint : root.record.Source
                size: Theme.remarkSize
                quiet: true
            }
        }
        InputField {
            objectName: "value " + root.record.Key
            Layout.preferredWidth: 18 * Theme.step
            visible: root.record.Editable && !root.record.IsRule
            enabled: root.isOpen
            text: root.record.Text
            leftToRight: true
            maximumLength: 32
            inputMethodHints: Qt.ImhFormattedNumbersOnly
            invalid: root.record.IsInvalid
            onTextEdited: root.settings.TypeNumber(root.record.Key, text)
            onAccepted: root.settings.Submit()
        }
        CheckToggle {
            objectName: "rule " + root.record.Key
            Layout.preferredWidth: 18 * Theme.step
            visible: root.record.Editable && root.record.IsRule
            enabled: root.isOpen
            text: root.record.Text
            checked: root.record.IsOn
            onToggled: root.settings.SwitchRule(root.record.Key, checked)
        }
        PlainLabel { visible: !root.record.Editable; text: root.record.Text; quiet: true }
        Icon { visible: !root.record.Editable; name: "lock"; color: Theme.quietText }
        SwitchToggle {
            objectName: "own " + root.record.Key
            visible: root.record.Editable
            enabled: root.settings.isEditable
            checked: root.record.UseRoomValue
            onToggled: root.settings.SetUseRoomValue(root.record.Key, root.record.IsRule, checked)
        }
    }
}
