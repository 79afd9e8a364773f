#pragma once

#include "core/FreeRoutine.h"
#include "localserver/game/Announcer.h"
#include "localserver/game/NightDeeds.h"
#include "localserver/game/SimulatedGames.h"
#include "localserver/game/SpeakingRights.h"
#include "localserver/game/Steering.h"
#include "localserver/game/TableTalk.h"
#include "localserver/rooms/RoomGame.h"

#include <QSet>

namespace Dravelin::Local {

/// A short classic game in which simulated players fill the seats that people do not take: a sparring partner for the
/// client, not a rule engine. People get the room's clocks; simulated players take a few seconds. Its room owns it.
/// The course of the game lies in SimulatedGame.cpp, the turns and votes in SimulatedDay.cpp, and the abilities in
/// SimulatedNight.cpp.
class SimulatedGame : public RoomGame {
public:
    /// Seats more simulated members while the table is too small for the room's scenario. Null when it stays so.
    static std::unique_ptr<RoomGame> Make(Room& room, const SimulatedGames& rigging);
    SimulatedGame(Room& room, const SimulatedGames& rigging);

    QMap<int, int> DealRoles() override;
    void Begin() override { m_course.Start(Play()); }
    void OnCommand(int seat, MessageGameType type, const QStringList& Params) override;
    void OnReturned(int id) override;
    void OnRemoved(int seat) override;
    Steering* Management() override { return &m_steering; }

private:
    using Type = MessageGameType;
    using Line = Announcer::Line;
    using Section = Announcer::Section;
    static constexpr int Everybody = Announcer::Everybody;

    /// The turn of whoever has the floor.
    struct Turn {
        bool takesChallenges = false;
        bool isOver = false;
        Players askers;
        Player* challenger = nullptr;
        Player* shot = nullptr;
        /// Whom the speaker has accused or supported; only the first word about each counts.
        QSet<int> judged;
    };
    /// The show of hands against whoever has the floor.
    struct Ballot {
        bool isFinal = false;
        int needed = 0;
        QSet<int> hands;
    };

    Routine Play();
    /// Waits, but not while the game is paused, and no longer once `isDone` holds or a moderator goes on.
    Routine Wait(double seconds, std::function<bool()> isDone = {});
    /// The same by the clock that everybody sees.
    Routine WaitByClock(double seconds, std::function<bool()> isDone = {});
    Routine KeepWaiting(std::function<bool()> isDone);
    Routine Announce(QString text, std::optional<Line> spoken = {});
    Routine Finish(RoleBook::Team winner);
    void Moderate(MessageGameType type, Player* target);
    void SetAlive(Player& player, bool isAlive);
    /// Gives and takes it as the section, the floor and the deaths have it, and leaves alone what moderators do.
    void ShareRightToSpeak();
    /// A person whose link is up.
    bool IsPresent(const Player& player) const;

    Routine PlayIntroduction();
    Routine PlayDay();
    Routine PlayTurn(Player* speaker);
    Routine Speak(Player* speaker, Speech speech);
    Routine ListenToPerson(Player* speaker, Speech speech);
    Routine ListenToSimulated(Player* speaker, Speech speech);
    Routine PlayVote();
    /// Leaves in `accused` those who got the votes that are needed; after the final round, those with the most.
    Routine VoteOn(Players* accused, bool isFinal);
    Routine CollectHands(Player* accused);
    Routine BreakTie(Players* tied);
    Routine Dismiss(Player* player);
    void OnDayCommand(Player& player, MessageGameType type, const QStringList& Params);
    void Judge(Player& target, bool accuses);
    void AskForChallenge(Player& asker);
    void AskForChallengeSimulated();
    void GrantChallenge(Player& asker);
    void RaiseHand(const Player& voter);

    Routine PlayNight();
    Routine Wake(Section section, Players players);
    Routine PlayDawn(NightDeeds::Outcome outcome);
    void ShowTeam(bool isShown);
    void OfferPowers(const Player& player);
    void UsePower(Player& player, MessageGameType type, Player& target, int guessedRole);
    void UsePowersSimulated(Player& player);

    Room& m_room;
    const int m_scenario;
    const QMap<QString, int> m_wishedRoles;
    Cast m_cast;
    Steering m_steering{
        m_room, m_cast, {[this] { m_turn.isOver = true; }, std::bind_front(&SimulatedGame::SetAlive, this)}};
    Announcer m_announcer{m_room, m_steering, [this] { ShareRightToSpeak(); }};
    SpeakingRights m_speakers{m_room};
    bool m_isPauseAnnounced = false;

    Turn m_turn;
    /// Who has had a challenge today.
    QSet<int> m_challengers;
    std::optional<Ballot> m_ballot;
    /// The person who is asked to break a tie, until the answer comes.
    Player* m_arbiter = nullptr;
    Player* m_arbitersChoice = nullptr;

    /// What each waking seat may still do.
    QMap<int, QList<RoleBook::Power>> m_unused;
    NightDeeds m_deeds;

    FreeRoutine m_course;
};

} // namespace Dravelin::Local
