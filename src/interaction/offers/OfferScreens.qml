import QtQuick
import Dravelin.Interaction

// What the room offers to the player: tokens in the board's trays, and the panels that ask for more.
Item {
    id: root

    anchors.fill: parent

    GenericOfferPresenter {
        panel: decision.panel
        proposal: proposal.panel
        templateAbility: OfferToken {}
    }
    ProposalPanel { id: proposal }
    DecisionPanel { id: decision }
}
