#pragma once

#include "game/actions/ChoicePrompts.h"
#include "game/actions/InquiryPanels.h"
#include "game/actions/NoticePrompts.h"
#include "game/actions/PanelMessage.h"
#include "game/actions/QuestionPrompts.h"
#include "game/actions/Reports.h"

namespace Dravelin {

/// The panels that the board opens. The game page owns them, and fills in every one.
class PromptPanels : public Component {
    Q_OBJECT
    REFERENCE(Dravelin::PanelMessage, panelMessage)
    REFERENCE(Dravelin::PanelInqury, panelSoalEstelam)
    REFERENCE(Dravelin::PanelInquryResault, panelJavabEstelam)
    REFERENCE(Dravelin::ReportWindow, reportWindow)
    REFERENCE(Dravelin::ReportAnswerWindow, reportAnswer)
    REFERENCE(Dravelin::VoteNotcompleteManager, voteNotcompleteManager)
    REFERENCE_AS(Dravelin::ContiniueInQuestBazporsManager, inQuestBazporsManager, InQuestBazporsManager)
    REFERENCE(Dravelin::MohafezQuestion, mohafezQuestion)
    REFERENCE(Dravelin::NostradamoosChooseSideManager, nostradamoosChooseSideManager)
    REFERENCE(Dravelin::NostradamoosinformationManager, nostradamoos_informationManager)
    REFERENCE(Dravelin::ConstantinLivePlayerManager, constantinLivePlayerManager)
    REFERENCE(Dravelin::EfshaRoleManager, efshaRoleManager)
    REFERENCE(Dravelin::LastMoveManager, lastMoveManager)
    REFERENCE(Dravelin::LastCardSelectManager, lastCardSelectManager)
    REFERENCE(Dravelin::PanelNatoiiManager, panelNatoiiManager)
    REFERENCE(Dravelin::PlantBomb, plantBomb)
    REFERENCE(Dravelin::DefuseBomb, defuseBomb)

public:
    void HideAll();
    /// Hides the panels whose answer the room's management keeps the player from.
    void HideBlocked();
};

} // namespace Dravelin
