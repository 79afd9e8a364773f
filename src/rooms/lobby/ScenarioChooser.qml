import QtQuick
import Dravelin.Rooms
import Dravelin.Ui

// The panel on which the room's scenario is changed. The room's answer closes it.
Item {
    id: root

    required property CustomRoomManager manager
    readonly property int chosen: choices.selection

    anchors.fill: parent
    visible: false
    onChosenChanged: manager.ChangeSenarioIndex(chosen)
    onVisibleChanged: if (visible) choices.SetSelection([manager.senario])

    NewScenarioLobbyExtensions { id: choices }
    ModalDialog {
        id: dialog
        title: "تغییر سناریو"
        onDismissed: root.visible = false
        buttons: [
            MainButton {
                objectName: "changeScenario"
                text: "تغییر"
                enabled: root.chosen !== root.manager.senario
                onClicked: root.manager.ChangeSenario()
            },
            QuietButton { text: "انصراف"; onClicked: dialog.dismiss() }
        ]

        ScenarioGrid { choices: choices }
    }
}
