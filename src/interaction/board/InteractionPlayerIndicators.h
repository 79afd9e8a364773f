#pragma once

#include <optional>

namespace Dravelin {
class GameItem;
}

namespace Dravelin::NewScenariosClient {

/// What a newer game marks on a player's card. The classic commands use the same badges.
struct InteractionPlayerIndicators {
    /// Asks for a challenge; `granted` got it.
    bool challenge = false;
    bool granted = false;
    /// Has raised a hand.
    bool hand = false;
    /// Whether votes are counted on the card, whether they take the player out of the game, and whether it has come to
    /// that or to a defence.
    bool tally = false;
    bool exit = false;
    bool confirmed = false;
    int count = 0;
    /// The seat chosen in a dang round.
    std::optional<int> dang;

    void Apply(GameItem& player) const;
    static void Release(GameItem& player) { InteractionPlayerIndicators().Apply(player); }
};

} // namespace Dravelin::NewScenariosClient
