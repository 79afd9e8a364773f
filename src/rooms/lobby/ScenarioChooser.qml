import QtQuick
import Dravelin.Rooms
import Dravelin.Ui

// The panel on which the room's scenario is changed. The room's answer closes it.
PopupDialog {
    id: root

    required property CustomRoomManager manager
    readonly property int chosen: choices.selection

    resources: NewScenarioLobbyExtensions { id: choices }
    title: "تغییر سناریو"
    onChosenChanged: manager.ChangeSenarioIndex(chosen)
    onVisibleChanged: if (visible) choices.SetSelection([manager.senario])
    buttons: MainButton {
        objectName: "changeScenario"
        text: "تغییر"
        enabled: root.chosen !== root.manager.senario
        onClicked: root.manager.ChangeSenario()
    }
    closeText: "انصراف"

    ScenarioGrid { choices: choices }
}
