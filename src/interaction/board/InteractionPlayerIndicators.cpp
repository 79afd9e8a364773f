#include "interaction/board/InteractionPlayerIndicators.h"

#include "table/cards/GameItem.h"

namespace Dravelin::NewScenariosClient {

void InteractionPlayerIndicators::Apply(GameItem& player) const {
    const bool eligible = player.EnforceVotePanelEligibility();
    player.SetInteractionVolunteer(challenge);
    setShown(player.ImageGetChalesh, granted);
    setShown(player.ActVote, eligible && hand);
    player.ShowVoteCount(tally, exit, confirmed, count);
    setText(player.txtDangVote, dang ? QString::number(*dang + 1) : QString());
    setShown(player.panelDangVote, eligible && dang);
}

} // namespace Dravelin::NewScenariosClient
