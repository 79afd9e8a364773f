import QtQuick
import Dravelin.Shell

Item {
    id: root

    required property EntryPlaces places
    readonly property alias results: results

    // Opened over a room's own results, and over the player's card.
    Page { id: results; source: "Results/report/GameResultsPage"; layer: Page.OverRoom }
}
