#pragma once

#include "protocol/interaction/InteractionOffer.h"

#include <algorithm>

namespace Dravelin::NewScenariosClient {

/// The abilities behind two classic controls: a swipe asks for a challenge, and the skip button ends the player's turn.
namespace FixedAbility {
inline const QString ChallengeRequest = QStringLiteral("day.challenge.request");
inline const QString Skip = QStringLiteral("day.skip");
} // namespace FixedAbility

/// Is answered by the vote button.
inline bool IsOrdinaryVoteOffer(const InteractionOffer& offer) {
    static constexpr std::array<QStringView, 4> Votes{u"day.vote", u"day.guest.volunteer", u"namayande.exit-vote",
                                                      u"shahname.special-exit-vote"};
    return std::ranges::find(Votes, offer.AbilityId) != Votes.end();
}

/// Has its place among the classic buttons, and gets none of its own.
inline bool IsFixedOffer(const InteractionOffer& offer) {
    return IsOrdinaryVoteOffer(offer) || offer.AbilityId == FixedAbility::ChallengeRequest ||
           offer.AbilityId == FixedAbility::Skip;
}

} // namespace Dravelin::NewScenariosClient
