import QtQuick
import Dravelin.Interaction

// What shows a game's state on the classic board, and is no part of that itself.
Item {
    anchors.fill: parent

    InteractionGameView { turnOrder: order.controller }
    TurnOrder { id: order; anchors.fill: parent }
}
