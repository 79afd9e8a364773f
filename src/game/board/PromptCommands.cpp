#include "game/actions/PromptPanels.h"
#include "game/board/GameCommand.h"
#include "game/board/GameLink.h"
#include "game/board/GamePlayManager.h"
#include "protocol/rooms/GameKinds.h"

namespace Dravelin {
namespace {

using Type = MessageGameType;

constexpr qsizetype MostLastMoveCards = 16;

/// Scenarios without independents may leave their number out.
int IndependentsAt(const GameCommand& command, int index) {
    return command.Count() > index && !command.Text(index).isEmpty() ? command.Headcount(index) : 0;
}

void AnswerInquiry(GamePlayManager& board, const GameCommand& command) {
    enum { Deaths, Citizens, Deraz, Independents, Milliseconds };
    const int independents = IndependentsAt(command, Independents);
    const int citizens = command.Headcount(Citizens) + (PanelInquryResault::CountsIndependents() ? 0 : independents);
    board.panels->panelJavabEstelam->Show(command.Headcount(Deaths), citizens, command.Headcount(Deraz),
                                          command.Integer(Milliseconds, PanelInqury::UsualTime), independents);
}

void AskAboutReport(GamePlayManager& board, const GameCommand& command) {
    board.panels->reportAnswer->Show(command.Seat(0), command.Integer(1), command.Integer(2));
}

void BreakTie(GamePlayManager& board, const GameCommand& command) {
    board.panels->voteNotcompleteManager->Show(command.Seat(0), command.Seat(1));
}

void AskForSide(GamePlayManager& board, const GameCommand& command) {
    enum { Deraz, Citizens, Independents };
    const int citizens = command.Headcount(Citizens) + IndependentsAt(command, Independents);
    board.panels->nostradamoosChooseSideManager->Show(citizens, command.Headcount(Deraz));
}

void LayOutLastMove(GamePlayManager& board, const GameCommand& command) {
    const auto cards = command.Record<QList<int>>(0);
    if (cards.size() > MostLastMoveCards)
        throw GameCommandError("Too many cards.");
    board.panels->lastMoveManager->Show(command.Seat(1), cards);
}

void RevealRole(GamePlayManager& board, const GameCommand& command) {
    const int role = command.Integer(1);
    if (GameLink::RoleName(role).isEmpty())
        throw GameCommandError("The scenario has no such role.");
    board.panels->efshaRoleManager->Show(command.Seat(0), role);
}

void TellSeer(GamePlayManager& board, const GameCommand& command) {
    enum { Players, Citizens, Deraz, SidesWithDeraz };
    auto seats = command.Record<QList<int>>(Players);
    seats.removeIf(std::not_fn(Seats::IsSeat));
    board.panels->nostradamoos_informationManager->Show(seats, command.Headcount(Deraz), command.Headcount(Citizens),
                                                        command.Flag(SidesWithDeraz));
}

} // namespace

GameCommandHandlers PromptCommands() {
    static constexpr GameCommandHandler handlers[] = {
        {Type::InquiryNeeded,
         [](auto& board, auto& command) {
             board.panels->panelSoalEstelam->Show(command.Integer(1, PanelInqury::UsualTime));
         },
         Type::InquiryNeededAnswer},
        {Type::InquiryResault, AnswerInquiry},
        {Type::ReportQuestion, AskAboutReport, Type::ReportAnswer},
        {Type::VoteNotComplete, BreakTie, Type::VoteIs},
        {Type::ContiniueInquestBazpors, [](auto& board, auto&) { board.panels->InQuestBazporsManager->Show(); },
         Type::ContiniueInquestBazporsResualt},
        {Type::NostradamoosChooseSide, AskForSide, Type::NostradamoosBlongToSide},
        {Type::LastMove, LayOutLastMove},
        {Type::LastCardSelct,
         [](auto& board, auto& command) { board.panels->lastCardSelectManager->Show(command.Integer(0)); }},
        {Type::EfshaRole, RevealRole},
        {Type::NostradamoosInformations, TellSeer},
        {Type::MohafezQuestion, [](auto& board, auto&) { board.panels->mohafezQuestion->Show(); },
         Type::MohafezQuestionAnswer},
        {Type::DefuseBomb, [](auto& board, auto& command) { board.panels->defuseBomb->Show(command.Seat(0)); },
         Type::DefuseBomb},
    };
    return handlers;
}

} // namespace Dravelin
