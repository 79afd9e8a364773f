#pragma once

#include "core/Routine.h"
#include "localserver/game/Cast.h"
#include "protocol/management/RoomManagement.h"

#include <QObject>

namespace Dravelin::Local {

class Peer;
class Room;

/// How those who manage a room see and steer its running game. The game owns it, tells it where it stands, waits by it,
/// and asks it what somebody may not do.
class Steering : public QObject {
    Q_OBJECT

public:
    using State = RoomManagement::RoomManagementGameState;
    using Request = RoomManagement::RoomManagementRequest;

    /// What only the game itself can do.
    struct Orders {
        std::function<void()> endTurn;
        std::function<void(Player&, bool isAlive)> setAlive;
    };

    Steering(Room& room, Cast& cast, Orders orders);

    /// The moderators at the table, and staff that only watches.
    static bool IsManager(Room& room, const Peer& peer);

    const QUuid& GameId() const { return m_state.GameId; }
    qint64 Window() const { return *m_state.WindowId; }

    /// To be called before the game itself tells of it. With a new day every limit is a day shorter.
    void Enter(int day, const QString& phase, const QString& section);
    /// What was to be decided until now no longer is.
    void OpenWindow();
    void Finish() { m_state.IsFinished = true; }

    /// Everybody sees the clock, unless it is `isHidden`.
    void StartClock(double seconds, bool isHidden = false);
    double SecondsLeft() const { return m_secondsLeft; }
    /// Ends the wait, and the turn of whoever speaks.
    void EndTurn();
    /// Until that clock has run out, `isDone` holds or a moderator goes on, but not while the game is paused.
    Routine Wait(std::function<bool()> isDone, std::function<void()> onFrame);
    /// A pause holds only while somebody is there who can end it.
    void SetPaused(bool isPaused);
    bool IsPaused() const { return m_state.ClockPaused; }
    /// The rest of the section, or of the phase, is passed over.
    bool IsSkipping() const { return m_skips != Skipping::Nothing; }
    bool IsPhaseOver() const { return m_skips == Skipping::Phase; }

    bool MayVote(int seat) const { return m_limits.value(seat).VoteDays == 0; }
    bool MayUseAbilities(int seat) const { return m_limits.value(seat).AbilityDays == 0; }
    /// Those who have to go at the end of this night.
    Players TakeDue();

    State StateFor(int id, bool isManaging) const;
    /// The code of why it is refused; empty when it was carried out.
    QString CarryOut(const Request& request);

signals:
    void changed();
    /// Only the clock is another one.
    void clockStarted();
    /// A moderator has given or taken time.
    void timeChanged();

private:
    enum class Skipping { Nothing, Section, Phase };

    QStringList Actions() const;
    void Limit(const Player& player, const QString& action);
    void AddTime(double seconds);
    void Change();

    Room& m_room;
    Cast& m_cast;
    const Orders m_orders;
    State m_state;
    QMap<int, RoomManagement::RoomPlayerManagementState> m_limits;
    double m_secondsLeft = 0;
    bool m_isWaitOver = false;
    Skipping m_skips = Skipping::Nothing;
};

} // namespace Dravelin::Local
