#include "game/actions/PromptPanels.h"

#include "game/board/GameLink.h"

namespace Dravelin {

QML_COMPONENT(PromptPanels)

void PromptPanels::HideAll() {
    panelMessage->ResetTextAndHide();
    const std::initializer_list<Component*> notices{panelSoalEstelam, panelJavabEstelam, reportWindow};
    for (Component* notice : notices)
        hide(notice->element());
    for (TimedPrompt* prompt : Living<TimedPrompt>::All())
        prompt->Close();
}

void PromptPanels::HideBlocked() {
    using enum MessageGameType;
    const std::pair<const Component*, MessageGameType> answers[] = {
        {panelSoalEstelam, InquiryNeededAnswer},
        {reportAnswer, ReportAnswer},
        {panelNatoiiManager, Natoii},
        {panelNatoiiManager, NatoiiSherlook},
        {plantBomb, PlantBombGozar},
        {defuseBomb, DefuseBomb},
        {InQuestBazporsManager, ContiniueInquestBazporsResualt},
        {voteNotcompleteManager, VoteIs},
        {nostradamoosChooseSideManager, NostradamoosBlongToSide},
        {constantinLivePlayerManager, ConstantinLivePlayer},
        {mohafezQuestion, MohafezQuestionAnswer}};
    for (const auto& [panel, answer] : answers) {
        if (GameLink::Blocks(answer))
            hide(panel->element());
    }
}

} // namespace Dravelin
