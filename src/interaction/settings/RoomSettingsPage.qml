import QtQuick
import Dravelin.Interaction
import Dravelin.Ui

// All that can be set in a room, over its lobby. The bridge opens it.
TitledPage {
    visible: false
    resources: NewScenarioRoomSettingsPanel { id: panel }
    title: "تنظیمات اتاق"
    onBack: panel.Hide()

    Column {
        id: heading
        width: parent.width
        spacing: Theme.step

        Heading { width: parent.width; text: panel.scenarioName }
        PlainLabel { width: parent.width; text: panel.playerCounts; size: Theme.remarkSize; quiet: true }
        Paragraph {
            width: parent.width
            text: "هر ردیف را روشن کنید تا اتاق مقدار خودش را داشته باشد."
            size: Theme.remarkSize
            quiet: true
        }
    }
    ScrollList {
        id: list
        objectName: "roomSettings"
        anchors { left: parent.left; right: parent.right; top: heading.bottom; bottom: foot.top; topMargin: Theme.gap; bottomMargin: Theme.gap }
        spacing: Theme.step
        model: panel.rows
        delegate: RoomSettingCard { width: ListView.view.width; settings: panel }
    }
    MoreBelow { view: list }
    Column {
        id: foot
        anchors.bottom: parent.bottom
        width: parent.width
        spacing: Theme.gap

        Paragraph {
            objectName: "settingsStatus"; width: parent.width; text: panel.status
            centered: true; color: panel.isValid ? Theme.accent : Theme.danger
        }
        EvenRow {
            width: parent.width

            QuietButton {
                objectName: "savePreset"; text: "ذخیره تنظیمات من"
                size: Theme.remarkSize; enabled: panel.isEditable && panel.isValid
                onClicked: panel.SaveLocalPreset()
            }
            QuietButton {
                objectName: "loadPreset"; text: "استفاده از تنظیم ذخیره شده"
                size: Theme.remarkSize; enabled: panel.isEditable
                onClicked: panel.LoadLocalPreset()
            }
        }
        MainButton {
            objectName: "saveSettings"; width: parent.width
            text: "ثبت در اتاق"; enabled: panel.isEditable && panel.isValid
            onClicked: panel.Submit()
        }
    }
}
