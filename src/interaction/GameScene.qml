import QtQuick
import Dravelin.Interaction

// What a game of a newer scenario adds to the classic board. The bridge makes it when the game's page stands ready, feeds
// the views with every state, and frees it when the player leaves the room. It finds each view by its class, wherever in
// here it stands.
Item {
    readonly property alias told: presentations.told

    anchors.fill: parent

    GameBoard {}
    OfferScreens {}
    GameDetails {}
    Presentations { id: presentations }
    InteractionResultView {}
}
