#include "game/actions/PromptPanels.h"
#include "game/board/GameCommand.h"
#include "game/board/GameLink.h"
#include "game/board/GamePlayManager.h"
#include "net/NetworkManager.h"
#include "settings/Dal.h"
#include "shell/audio/FxPlayer.h"
#include "table/cards/GameItem.h"

namespace Dravelin {
namespace {

using Type = MessageGameType;

constexpr int VoteCountFx = 12;

template <void (GameItem::*marker)()>
void Mark(GamePlayManager& board, const GameCommand& command) {
    (board.CardAt(command.Seat(0)).*marker)();
}

void AskForChallenge(GamePlayManager& board, const GameCommand& command) {
    const int asker = command.Seat(1);
    board.CardAt(asker).Chalenge();
    board.challengeAskers.insert(asker);
}

void GrantChallenge(GamePlayManager& board, const GameCommand& command) {
    const int getter = command.Seat(1);
    board.CardAt(getter).GetChalenge();
    board.challengeAskers.remove(getter);
    if (getter != GameLink::OwnSeat())
        return;
    board.GotChanleng = true;
    const QUuid room = NetworkManager::instance->roomConnection->roomDetail.roomIdentity;
    Dal::SetLastChalenge(LastChalenge{room.toString(QUuid::WithoutBraces), board.NumberDay});
}

void ShowVoteCounters(GamePlayManager& board, const GameCommand& command) {
    const bool shown = command.Text(0) == "True";
    const bool namesSeats = shown && command.Count() == 2 && command.Text(1).size() >= 3;
    const QList<int> seats = namesSeats ? command.Record<QList<int>>(1) : QList<int>();
    for (GameItem* card : board.Cards())
        if (seats.isEmpty() || seats.contains(card->IdInRoom))
            card->ShowVoteCount(shown, false, false, 0);
}

void CountVotes(GamePlayManager& board, const GameCommand& command) {
    board.CardAt(command.Seat(0)).ShowVoteCount(true, command.Flag(2), command.Flag(3), command.Headcount(1));
    // Also for the dead and the viewers, who are never asked for a vote.
    setText(board.txtTimerDetailGame, "رأی‌گیری");
    FxPlayer::instance->PlayFx(VoteCountFx);
}

void ShowRole(GamePlayManager& board, const GameCommand& command) {
    board.CardAt(command.Seat(1)).ShowRole(command.Flag(0), command.Integer(2), NetworkManager::instance->gameMode);
}

void Kill(GamePlayManager& board, const GameCommand& command) {
    const int seat = command.Seat(0);
    board.CardAt(seat).Dye();
    board.dyeList.insert(seat);
    if (seat == GameLink::OwnSeat())
        board.SetLocalPlayerDead(true);
}

void Revive(GamePlayManager& board, const GameCommand& command) {
    const int seat = command.Seat(0);
    board.CardAt(seat).ReLive();
    board.dyeList.remove(seat);
    if (seat == GameLink::OwnSeat())
        board.SetLocalPlayerDead(false);
}

void ReviveWithNotice(GamePlayManager& board, const GameCommand& command) {
    Revive(board, command);
    board.panels->constantinLivePlayerManager->Show(command.Seat(0));
}

} // namespace

GameCommandHandlers SeatCommands() {
    static constexpr GameCommandHandler handlers[] = {
        {Type::Like, Mark<&GameItem::Like>},
        {Type::DisLike, Mark<&GameItem::DisLike>},
        {Type::HandUp, Mark<&GameItem::Vote>},
        {Type::Support, Mark<&GameItem::Support>},
        {Type::Hate, Mark<&GameItem::Hate>},
        {Type::Emoji, [](auto& board, auto& command) { board.CardAt(command.Seat(0)).Emoji(command.Integer(1)); }},
        {Type::WantChalenge, AskForChallenge},
        {Type::Chalenge, GrantChallenge},
        {Type::ShowVoteCount, ShowVoteCounters},
        {Type::VoteCount, CountVotes},
        {Type::ShowRole, ShowRole},
        {Type::Die, Kill},
        {Type::SetDyePlayer, Kill},
        {Type::SetLivePlayer, Revive},
        {Type::ConstantinLivePlayer, ReviveWithNotice},
    };
    return handlers;
}

} // namespace Dravelin
