import QtQuick
import Dravelin.Results
import Dravelin.Shell
import Dravelin.Ui

Item {
    id: root

    required property EntryPlaces places
    readonly property alias results: results

    // Opened over a room's own results, and over the player's card.
    Page { id: results; source: "Results/report/GameResultsPage"; layer: Page.OverRoom }
    Page { id: rating; source: "Results/votes/RatingPanel"; layer: Page.OverRoom }
    GameResultsBridge { id: bridge; resultsPage: results; ratingPage: rating }

    Entry {
        place: root.places.gameResults
        content: QuietButton {
            objectName: "gameScores"
            width: parent.width
            text: "امتیاز و آمار"
            iconName: "assessment"
            visible: bridge.hasResult
            onClicked: bridge.OpenResult()
        }
    }
}
