#include "game/actions/PromptPanels.h"
#include "game/board/ActionEchoes.h"
#include "game/board/GameCommand.h"
#include "game/board/GameLink.h"
#include "game/board/GamePlayManager.h"
#include "net/NetworkManager.h"
#include "protocol/messages/Fields.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "shell/audio/FxPlayer.h"
#include "shell/audio/MusicPlayer.h"
#include "shell/audio/Narator.h"
#include "table/cards/GameItem.h"
#include "talk/controller/SharedVoiceClientController.h"

namespace Dravelin {
namespace {

using Type = MessageGameType;

constexpr int FloorChangeFx = 13;
/// The speaker's clock begins to count once the card has come to the middle and the speaker has drawn breath.
constexpr double TalkTimerStart = -3;

void NarratorMessage(GamePlayManager& board, const GameCommand& command) {
    enum { Body, Header, Position, Milliseconds, Voices, FullCount };
    // Without a time it stays until the next one.
    const double time = command.Text(Milliseconds).toDouble();
    const double milliseconds = std::isfinite(time) ? time : 0;

    if (command.Text(Position) == "0")
        board.ShowLine(command.Text(Body), milliseconds);
    else
        board.panels->panelMessage->Bind(command.Text(Header), command.Text(Body), milliseconds);

    if (command.Count() == FullCount && command.Text(Voices).size() >= 3)
        Narator::instance->playSequently(command.Record<QStringList>(Voices));
}

void GiveFloor(GamePlayManager& board, const GameCommand& command) {
    const int seat = command.Seat(0);
    const bool hadFloor = board.HasFloor();
    board.QueueMove(seat, true);
    board.ResizeAllPlayers();
    board.HideChalengeAllPlayers();
    setText(board.txtTimerDetailGame, "زمان گفتگو");
    board.StartTimer(TalkTimerStart);
    board.SetSpeaker(seat);
    if (board.HasFloor() && !hadFloor) {
        board.swipeStateBackup = isShownItself(board.SwipeUI);
        hide(board.SwipeUI);
    }
    FxPlayer::instance->PlayFx(FloorChangeFx);
}

void TakeFloor(GamePlayManager& board, const GameCommand& command) {
    const int seat = command.Seat(0);
    board.QueueMove(seat, false);
    board.SetSpeaker(Seats::None);
    board.ResetTimerAndStop();
    board.clearTagPlayers();
    board.HideChalengeAllPlayers();
    if (seat == GameLink::OwnSeat())
        setShown(board.SwipeUI, board.swipeStateBackup);
    FxPlayer::instance->PlayFx(FloorChangeFx);
}

void SetPhase(GamePlayManager& board, int phase) {
    static const QMap<int, QString> captions{
        {GameTime::Day, "شروع روز"},
        {GameTime::Night, "شب می‌شود"},
        {GameTime::DerazTeam, "تایم گروه دراز"},
        {GameTime::CitizenTeam, "تایم گروه شهروند"},
        {GameTime::LastDay, "روز آخر بازی"},
    };
    board.SetTime(phase);
    ClientVoice::SharedVoiceClientController::ObserveAudience(QString("legacy-phase:%1").arg(phase));
    if (phase != GameTime::LastDay) {
        board.ResizeAllPlayers();
        board.HideChalengeAllPlayers();
        UIManager::instance->SetBgGame(phase);
    }
    if (!captions.contains(phase))
        return;
    board.GotChanleng = false;
    setText(board.txtTimerDetailGame, captions[phase]);
    if (phase == GameTime::Day)
        board.ResetTimerAndStop();
    else
        board.StartTimer();
}

void SetDay(GamePlayManager& board, int day) {
    board.NumberDay = day;
    setText(board.txtNumberDayGame, day == 1 ? QString("معارفه") : QString::number(qint64(day) - 1));
}

/// During the player's own turn the pad stays away, and comes back after it only if it is still allowed.
void AllowReactions(GamePlayManager& board, bool isAllowed) {
    board.swipeStateBackup = isAllowed;
    setShown(board.SwipeUI, isAllowed && !board.HasFloor());
}

void EnableReact(GamePlayManager& board, const GameCommand& command) {
    const QString& state = command.Text(0);
    if (!GameLink::IsWatching() && (state == "True" || state == "False"))
        AllowReactions(board, state == "True" && !board.isLocalPlayerDye);
}

/// A streaming moderator or member of the audience must not give the night away.
bool HidesEchoes(const GamePlayManager& board) {
    return GameState::instance->StreamMode && !Seats::IsPlayer(GameLink::OwnSeat()) &&
           NetworkManager::instance->phase == Phase::Game && board.IsNight();
}

void EchoAction(GamePlayManager& board, const GameCommand& command) {
    if (HidesEchoes(board))
        return;
    const QString number = QString::number(qint64(command.Integer(1)) + 1);
    board.parentLoopBack->Add({.text = command.Text(0), .number = number, .isForcedClode = command.Flag(2)});
}

void StoreWorks(GamePlayManager& board, const GameCommand& command) {
    const auto bySeatText = command.Record<QMap<QString, QList<WorkDetail>>>(0);
    QMap<int, QList<WorkDetail>> works;
    for (const auto& [seat, deeds] : bySeatText.asKeyValueRange())
        if (const auto id = ParseInteger(seat); id && Seats::IsSeat(*id))
            works[*id] = deeds;
    board.WorksList = works;
}

void EndWithAwards(GamePlayManager& board, const GameCommand& command) {
    board.awards = command.Record<QList<Award>>(0);
    hide(board.btnExitGame);
    board.dyeList.clear();
    emit board.awarded();
}

void ResetPresentation(GamePlayManager& board, const GameCommand&) {
    if (GameLink::IsOnSharedKernel())
        board.ResetTransientPresentation();
}

/// The server's picture of a running game, for a player who comes back or begins to watch.
struct Snapshot {
    static constexpr int DayCycle = 1;
    static constexpr int TalkSection = 1;
    static constexpr int ChaosSection = 6;

    explicit Snapshot(const GameCommand& command)
        : Cycle(command.Integer(0)), Number(command.Integer(1)), section(command.Integer(2)), turn(command.Integer(3)),
          deadsID(SeatsAt(command, 4)), disconnectes(SeatsAt(command, 5).value_or(QList<int>())),
          GameSoundFX(command.Integer(6, MusicPlayer::instance->state)) {}

    static std::optional<QList<int>> SeatsAt(const GameCommand& command, int index) {
        return command.Text(index).isEmpty() ? std::nullopt : command.Record<std::optional<QList<int>>>(index);
    }

    int Phase() const {
        const qint64 phase = Cycle == DayCycle ? qint64(GameTime::Day) : qint64(section) + Cycle - 1;
        if (!std::in_range<int>(phase))
            throw GameCommandError("The phase is out of range.");
        return int(phase);
    }

    int Cycle;
    int Number;
    int section;
    int turn;
    /// Without a list the snapshot says nothing about the dead.
    std::optional<QList<int>> deadsID;
    QList<int> disconnectes;
    int GameSoundFX;
};

void RestoreSeats(GamePlayManager& board, const Snapshot& snapshot) {
    for (const GameItem* card : board.Cards()) {
        const int seat = card->IdInRoom;
        const bool wasDead = board.dyeList.contains(seat);
        const bool isDead = snapshot.deadsID ? snapshot.deadsID->contains(seat) : wasDead;
        if (isDead != wasDead)
            board.DoNow(isDead ? Type::Die : Type::SetLivePlayer, {QString::number(seat)});
    }
    for (int seat = 0; seat < Seats::Count; ++seat)
        board.SetstateInternetDisconnect(seat, snapshot.disconnectes.contains(seat));
    // A vote that goes on counts anew.
    board.DoNow(Type::ShowVoteCount, {"False"});
    board.clearTagPlayers();
    board.SetSpeaker(board.PlayerInstantiated.value(snapshot.turn) ? snapshot.turn : Seats::None);
    board.ResetPosition();
}

void RestoreOwnRights(GamePlayManager& board, const Snapshot& snapshot) {
    const bool isChaos = snapshot.section == Snapshot::ChaosSection;
    const bool mayReact = snapshot.Cycle == Snapshot::DayCycle &&
                          (isChaos || snapshot.section == Snapshot::TalkSection) && !GameLink::IsWatching() &&
                          !board.isLocalPlayerDye;
    AllowReactions(board, mayReact);
    if (RoomConnection* link = NetworkManager::instance->roomConnection; link && mayReact && isChaos)
        link->Do(Message::CreateMessageMicAllow(GameLink::OwnSeat()));
}

/// Whether the day on which the board stands is over. The server may not have named that day yet.
bool EndsTheDay(const Snapshot& snapshot, const GamePlayManager& board) {
    const bool isAnotherDay = board.NumberDay > 0 && board.NumberDay != snapshot.Number;
    return isAnotherDay || board.IsNight() != GameTime::IsNight(snapshot.Phase());
}

void ApplySnapshot(GamePlayManager& board, const GameCommand& command) {
    if (NetworkManager::instance->phase != Phase::Game)
        return;
    const Snapshot snapshot(command);
    const bool isDayOver = EndsTheDay(snapshot, board);
    SetPhase(board, snapshot.Phase());
    SetDay(board, snapshot.Number);
    RestoreSeats(board, snapshot);
    // The server offers again whatever is still open to this seat. A day shot outlasts a lost link, but not its day.
    board.DoNow(Type::ClearActionPanel);
    if (isDayOver)
        board.DoNow(Type::ClearActionPanelDay);
    MusicPlayer::instance->SetState(snapshot.GameSoundFX);
    RestoreOwnRights(board, snapshot);
}

} // namespace

GameCommandHandlers DayCycleCommands() {
    static constexpr GameCommandHandler handlers[] = {
        {Type::textMessageAllPlayer, NarratorMessage},
        {Type::textMessageDeraz, NarratorMessage},
        {Type::textMesagetoPlayer, [](auto& board, auto& command) { NarratorMessage(board, command.Rest()); }},
        {Type::SelectPlayer, GiveFloor},
        {Type::UnSelectPlayer, TakeFloor},
        {Type::SetTimeGame, [](auto& board, auto& command) { SetPhase(board, command.Integer(0)); }},
        {Type::NumberDay, [](auto& board, auto& command) { SetDay(board, command.Integer(0)); }},
        {Type::EnableReact, EnableReact},
        {Type::SoundFX, [](auto&, auto& command) { MusicPlayer::instance->SetState(command.Integer(0)); }},
        {Type::LoopBackGameAction, EchoAction},
        {Type::Winner, [](auto& board, auto& command) { board.WinnerID = command.Integer(0); }},
        {Type::Works, StoreWorks},
        {Type::Award, EndWithAwards},
        {Type::CurentStateGamePlayer, ApplySnapshot},
        {Type::PresentationReset, ResetPresentation},
    };
    return handlers;
}

} // namespace Dravelin
