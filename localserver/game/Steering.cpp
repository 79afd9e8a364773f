#include "localserver/game/Steering.h"

#include "core/Time.h"
#include "localserver/accounts/AccountStore.h"
#include "localserver/rooms/Room.h"
#include "protocol/AccessType.h"

namespace Dravelin::Local {
namespace {

constexpr double TimeStep = 10;

int Milliseconds(double seconds) {
    return qRound(std::max(0.0, seconds) * 1000);
}

} // namespace

Steering::Steering(Room& room, Cast& cast, Orders orders)
    : m_room(room), m_cast(cast), m_orders(std::move(orders)), m_state{.GameId = QUuid::createUuid(), .WindowId = 1} {}

bool Steering::IsManager(Room& room, const Peer& peer) {
    const int id = room.IdOf(peer);
    return peer.account && (Seats::IsModerator(id) ||
                            (!Seats::IsPlayer(id) && peer.account->profile.AccType >= AccessType::GameManager));
}

void Steering::Enter(int day, const QString& phase, const QString& section) {
    if (std::exchange(m_state.Day, day) != day) {
        for (auto& limits : m_limits) {
            limits.AbilityDays = std::max(0, limits.AbilityDays - 1);
            limits.VoteDays = std::max(0, limits.VoteDays - 1);
        }
    }
    if (std::exchange(m_state.Phase, phase) != phase)
        m_skips = Skipping::Nothing;
    m_state.Section = section;
    OpenWindow();
}

void Steering::OpenWindow() {
    if (m_skips == Skipping::Section)
        m_skips = Skipping::Nothing;
    ++*m_state.WindowId;
    Change();
}

void Steering::Change() {
    ++m_state.Revision;
    emit changed();
}

void Steering::StartClock(double seconds, bool isHidden) {
    const bool wasShown = m_state.TotalMs > 0 && m_secondsLeft > 0;
    m_isWaitOver = false;
    m_secondsLeft = seconds;
    m_state.TotalMs = isHidden ? 0 : Milliseconds(seconds);
    if (!isHidden || wasShown)
        emit clockStarted();
}

Routine Steering::Wait(std::function<bool()> isDone, std::function<void()> onFrame) {
    while (IsPaused() || (m_secondsLeft > 0 && !m_isWaitOver && !IsSkipping() && !(isDone && isDone()))) {
        co_await NextFrame();
        if (IsPaused() && std::ranges::none_of(m_room.Peers(), [&](Peer* peer) { return IsManager(m_room, *peer); }))
            SetPaused(false);
        if (onFrame)
            onFrame();
        if (!IsPaused())
            m_secondsLeft -= Time::UnscaledDelta();
    }
}

void Steering::EndTurn() {
    m_isWaitOver = true;
    m_orders.endTurn();
}

void Steering::SetPaused(bool isPaused) {
    if (std::exchange(m_state.ClockPaused, isPaused) != isPaused)
        Change();
}

Players Steering::TakeDue() {
    Players due;
    for (auto& limits : m_limits) {
        Player* player = m_cast.At(limits.Seat);
        if (std::exchange(limits.KillNightPending, false) && player->isAlive)
            due.append(player);
    }
    return due;
}

Steering::State Steering::StateFor(int id, bool isManaging) const {
    State state = m_state;
    state.RemainingMs = std::min(state.TotalMs, Milliseconds(m_secondsLeft));
    if (Seats::IsPlayer(id)) {
        state.SelfAbilitiesBlocked = !MayUseAbilities(id);
        state.SelfVotesBlocked = !MayVote(id);
        // Breaking a tie is a duty, not an ability.
        state.SelfCommonActions = {"VoteIs"};
    }
    if (isManaging) {
        state.AllowedActions = Actions();
        state.Limits = m_limits.values();
    }
    return state;
}

QStringList Steering::Actions() const {
    if (m_state.IsFinished || m_state.Phase.isEmpty())
        return {};
    QStringList actions{
        RoomAction::SkipSection,   RoomAction::SkipTurn,      RoomAction::EndPhase,
        RoomAction::KillAtNight,   RoomAction::SpareAtNight,  RoomAction::LiftAbilityBan,
        RoomAction::AddAbilityBan, RoomAction::LiftVoteBan,   RoomAction::AddVoteBan,
        RoomAction::RemovePlayer,  RoomAction::RestorePlayer, IsPaused() ? RoomAction::Resume : RoomAction::Pause};
    if (m_state.TotalMs > 0)
        actions += {RoomAction::AddTime, RoomAction::SubtractTime};
    return actions;
}

QString Steering::CarryOut(const Request& request) {
    const QString& action = request.Action;
    if (request.GameId != m_state.GameId || request.WindowId != m_state.WindowId ||
        request.ExpectedGameRevision != m_state.Revision)
        return "StaleWindow";
    if (!Actions().contains(action))
        return "ActionUnavailable";

    Player* player = request.TargetSeat ? m_cast.At(*request.TargetSeat) : nullptr;
    if (action == RoomAction::SkipSection || action == RoomAction::EndPhase) {
        m_skips = action == RoomAction::EndPhase ? Skipping::Phase : Skipping::Section;
    } else if (action == RoomAction::SkipTurn) {
        EndTurn();
    } else if (action == RoomAction::Pause || action == RoomAction::Resume) {
        m_state.ClockPaused = action == RoomAction::Pause;
    } else if (action == RoomAction::AddTime) {
        AddTime(TimeStep);
    } else if (action == RoomAction::SubtractTime) {
        if (m_secondsLeft <= TimeStep)
            return "TooLittleTime";
        AddTime(-TimeStep);
    } else if (!player) {
        return "InvalidTarget";
    } else if (action == RoomAction::RemovePlayer || action == RoomAction::RestorePlayer) {
        m_orders.setAlive(*player, action == RoomAction::RestorePlayer);
    } else {
        Limit(*player, action);
    }
    Change();
    return {};
}

void Steering::Limit(const Player& player, const QString& action) {
    RoomManagement::RoomPlayerManagementState& limits = m_limits[player.seat];
    limits.Seat = player.seat;
    if (action == RoomAction::AddAbilityBan)
        ++limits.AbilityDays;
    else if (action == RoomAction::LiftAbilityBan)
        limits.AbilityDays = 0;
    else if (action == RoomAction::AddVoteBan)
        ++limits.VoteDays;
    else if (action == RoomAction::LiftVoteBan)
        limits.VoteDays = 0;
    else
        limits.KillNightPending = action == RoomAction::KillAtNight;
}

void Steering::AddTime(double seconds) {
    m_secondsLeft += seconds;
    m_state.TotalMs = std::max(m_state.TotalMs, Milliseconds(m_secondsLeft));
    emit timeChanged();
}

} // namespace Dravelin::Local
