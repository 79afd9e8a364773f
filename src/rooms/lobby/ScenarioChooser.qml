import QtQuick
import Dravelin.Rooms
import Dravelin.Ui

// The panel on which the room's scenario is changed. The room's answer closes it.
ModalDialog {
    id: root

    required property CustomRoomManager manager
    readonly property int classicCount: 8
    property int chosen

    visible: false
    title: "تغییر سناریو"
    onDismissed: visible = false
    onVisibleChanged: if (visible) chosen = manager.senario
    buttons: [
        MainButton {
            text: "تغییر بده"
            enabled: root.chosen !== root.manager.senario
            onClicked: {
                root.manager.ChangeSenarioIndex(root.chosen)
                root.manager.ChangeSenario()
            }
        },
        QuietButton { text: "انصراف"; onClicked: root.dismiss() }
    ]

    Grid {
        id: grid
        width: parent.width
        columns: 2
        columnSpacing: Theme.gap

        Repeater {
            model: root.classicCount

            ChoiceChip {
                required property int index

                width: (grid.width - Theme.gap) / 2
                text: root.manager.ScenarioName(index)
                autoExclusive: true
                checked: index === root.chosen
                onClicked: root.chosen = index
            }
        }
    }
}
