import QtQuick
import Dravelin.Interaction

// What a game of a newer scenario adds to the classic board. The bridge makes it when the game's page stands ready, feeds
// the views with every state, and frees it when the player leaves the room. It finds each view by its class, wherever in
// here it stands.
Item {
    id: root

    // What opens last lies in front: the room may ask for a decision while the player reads.
    property bool readingLast

    anchors.fill: parent

    GameBoard { z: -2 }
    OfferScreens { id: offers; onAsked: root.readingLast = false }
    GameDetails { z: root.readingLast ? 0 : -1; onVisibleChanged: root.readingLast = visible }
    Presentations { asked: offers.asking }
    InteractionResultView {}
}
