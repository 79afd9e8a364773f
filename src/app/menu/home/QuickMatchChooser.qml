import QtQuick
import Dravelin.Engine
import Dravelin.Ui

ModalDialog {
    id: root

    required property QtObject presenter

    signal chosen(int scenario)

    title: "بازی سریع"
    message: "سناریو را انتخاب کنید تا برایتان میز پیدا کنیم."
    onDismissed: visible = false
    closeText: "انصراف"

    component Choice: ListRow {
        required property int scenario
        readonly property alias lock: lockMark

        objectName: "quickMatch" + scenario
        height: 14 * Theme.step
        chevron: !lockMark.visible
        onClicked: { root.visible = false; root.chosen(scenario) }

        Icon { id: lockMark; name: "lock" }
    }

    Choice { id: tofangdar; scenario: 0; text: "تفنگدار"; iconName: "gps_fixed"; tint: Theme.citizen }
    Choice { id: mozakere; scenario: 1; text: "مذاکره"; iconName: "forum"; tint: Theme.gem }
    Choice { id: bazpors; scenario: 2; text: "بازپرس"; iconName: "gavel"; tint: Theme.independent }
    Choice { id: pedarkhande; scenario: 3; text: "پدرخوانده"; iconName: "theater_comedy"; tint: Theme.deraz }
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
