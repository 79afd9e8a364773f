#pragma once

#include "protocol/interaction/InteractionOffer.h"

/// What the players of the newer scenarios are offered at the local table, in the names of each. Their effects are far
/// simpler than a real server's.
namespace Dravelin::Local::AbilityBook {

enum class Ability {
    /// The shot of the deraz.
    Shot,
    Rescue,
    /// It only takes effect in the journal, and so do choices.
    Preparation,
    Choice,
    /// Tells whether the first of two players is of the deraz.
    Inquiry,
    /// Lasts a whole day.
    DayShot,
    ExitVote,
};

/// The offer without what depends on the game: seats, options and fields.
NewScenariosClient::InteractionOffer OfferOf(int scenarioId, Ability ability);

} // namespace Dravelin::Local::AbilityBook
