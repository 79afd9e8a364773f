import QtQuick
import Dravelin.Engine
import Dravelin.Rooms
import Dravelin.Ui

ModalDialog {
    id: root

    required property QtObject presenter

    signal chosen(int scenario)

    title: "بازی سریع"
    message: "سناریو را انتخاب کنید تا برایتان اتاق پیدا کنیم."
    onDismissed: visible = false
    closeText: "انصراف"

    component Choice: ListRow {
        id: choice

        required property int scenario
        readonly property alias lock: lockMark

        objectName: "quickMatch" + scenario
        height: 14 * Theme.step
        chevron: !lockMark.visible
        onClicked: { root.visible = false; root.chosen(scenario) }

        leading: ScenarioEmblem { width: 8 * Theme.step; scenario: choice.scenario; ground: choice.down ? Theme.raised : Theme.panel }

        Icon { id: lockMark; name: "lock" }
    }

    Choice { id: tofangdar; scenario: 0; text: "تفنگدار" }
    Choice { id: mozakere; scenario: 1; text: "مذاکره" }
    Choice { id: bazpors; scenario: 2; text: "بازپرس" }
    Choice { id: pedarkhande; scenario: 3; text: "پدرخوانده" }
    References {
        target: root.presenter
        property Item btnMMTofangdar: tofangdar
        property Item btnMMMozakere: mozakere
        property Item btnMMBazpors: bazpors
        property Item btnMMPedarkhande: pedarkhande
        property Item lockMMTofangdar: tofangdar.lock
        property Item lockMMMozakere: mozakere.lock
        property Item lockMMBazpors: bazpors.lock
        property Item lockMMPedarkhande: pedarkhande.lock
    }
}
