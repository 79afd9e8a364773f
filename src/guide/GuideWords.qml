pragma Singleton
import QtQuick
import Dravelin.Ui

// How the guide calls things.
QtObject {
    readonly property var sides: ["شهروند", "دراز", "مستقل"]
    readonly property var tints: [Theme.citizen, Theme.deraz, Theme.independent]

    function creatorOf(scenario: var): string {
        return scenario.isOfficial ? "Dravelin" : scenario.creatorName || "کاربر #" + scenario.creatorUserId
    }
    function grouped(count: real): string { return count.toLocaleString(Qt.locale("en_US"), "f", 0) }
}
