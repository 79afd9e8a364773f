#pragma once

#include "core/FreeRoutine.h"
#include "localserver/game/SimulatedGames.h"
#include "localserver/game/SpeakingRights.h"
#include "localserver/game/TableTalk.h"
#include "localserver/scenarios/game/AbilityBook.h"
#include "localserver/scenarios/game/ScenarioViews.h"

namespace Dravelin::Local {

/// A short game of any newer scenario, in which simulated players fill the seats that people do not take: a sparring
/// partner for the client, not a rule engine. Whatever role a person has, it brings every kind of offer; but a plain
/// citizen has no abilities. Its room owns it. The course of the game lies in SimulatedScenario.cpp, the days in
/// SimulatedScenarioDay.cpp, and the nights in SimulatedScenarioNight.cpp.
class SimulatedScenario : public RoomGame {
public:
    /// Seats more simulated members while the table is too small for the room's scenario. Null when it stays so.
    static std::unique_ptr<RoomGame> Make(Room& room, const SimulatedGames& rigging);
    SimulatedScenario(Room& room, const SimulatedGames& rigging);

    QMap<int, int> DealRoles() override;
    void Begin() override { m_course.Start(Play()); }
    void OnCommand(int seat, MessageGameType type, const QStringList& Params) override;
    void OnReturned(int id) override { m_views.Send(id); }
    void OnRemoved(int seat) override;
    Steering* Management() override { return &m_steering; }

private:
    using State = ScenarioViews::State;
    using Offer = ScenarioViews::Offer;
    using Decision = ScenarioViews::Decision;
    using Event = NewScenariosClient::InteractionScenarioEvent;
    using Ability = AbilityBook::Ability;
    static constexpr int Everybody = ScenarioViews::Everybody;

    /// The narrator's lines, by their numbers in art/sound/scenarios.txt.
    enum class Line {
        FirstSeat = 401,
        Beginning = 430,
        Dawn,
        Dusk,
        Turn,
        Challenge,
        Vote,
        Defence,
        Dang,
        DerazWake,
        CitizensWake,
        TimeOver,
        NobodyDied,
        Died,
        Proposals,
        CityWon,
        DerazWon,
        LonerWon,
    };
    enum class Music { Silence = -1, Reveal = 1, Night = 2, Vote = 5, Finale = 6 };
    /// As the public state counts them.
    enum Section { Talk = 1, LastDay = 6, Dusk = 0, DerazTeam = 1, Citizens = 3 };

    /// The turn of whoever has the floor.
    struct Turn {
        Player* speaker = nullptr;
        bool isOver = false;
        bool takesChallenges = false;
        /// Who speaks next, by a challenge or as a guest of the defence.
        Player* challenger = nullptr;
    };

    Routine Play();
    /// Sends the state, and waits, but not while the game is paused, and no longer once `isDone` holds or a moderator
    /// skips.
    Routine Wait(double seconds, std::function<bool()> isDone = {}, State news = {});
    Routine Narrate(QString text, QList<Line> spoken);
    void Finish();
    RoleBook::Team WinnerAtLast();
    QList<NewScenariosClient::InteractionFinalRole> FinalRoles();
    void Enter(int cycle, int section, const QString& phase, Music music);
    void Command(const ScenarioViews::Reply& command);
    bool IsPresent(const Player& player) const;
    void SetAlive(Player& player, bool isAlive);
    static Line SeatLine(const Player& player) { return Line(int(Line::FirstSeat) + player.seat); }
    static QString SideOf(const Player& player);
    QList<int> SeatsOf(const Players& players) const;
    /// Remembers that a player has used an ability, for the player's own eyes and the results.
    void Record(const Player& actor, const Offer& offer, const Decision& decision);

    Routine PlayDay();
    Routine PlayChaos();
    Routine HearAll(Speech speech);
    Routine Speak(Player* speaker, Speech speech);
    void EndTurn();
    void OfferTurn(const Player& speaker);
    /// One of those who want to may speak after the defence.
    void InviteGuests(const Player& defender);
    void AskForChallenge(Player& asker);
    void GrantChallenge(Player& asker);
    void Judge(Player& target, bool accuses, int weight);
    void OfferDayAbilities();
    void Shoot(Player& shooter, Player& target);
    /// Everybody names one player. Those named most often have to defend themselves.
    Routine PlayDang();
    /// Everybody puts together a defence, and the first complete one takes place.
    Routine PlayProposals();
    /// Asks for the parts that are still missing.
    void OfferProposal(Player& player);
    Routine PlayVote();
    Routine VoteOn(Player* accused);
    void Vote(Player& voter, const Player& accused);
    Routine Dismiss(Player* player);

    Routine PlayNight();
    Routine Wake(bool isDeraz);
    /// One simulated player of each side shoots or rescues.
    void ActSimulated(const Player& player);
    void OfferNightAbilities(Player& player);
    void AnswerInquiry(const Player& asker, const Player& target);
    Routine PlayDawn();

    Room& m_room;
    const int m_scenario;
    const QMap<QString, int> m_wishedRoles;
    Cast m_cast;
    Steering m_steering{m_room, m_cast, {[this] { EndTurn(); }, std::bind_front(&SimulatedScenario::SetAlive, this)}};
    ScenarioViews m_views{m_room, m_cast, m_steering,
                          [this](const ScenarioViews::Reply& command) { Command(command); }};
    NewScenariosClient::InteractionPublicState& m_table = m_views.table;
    SpeakingRights m_speakers{m_room};
    QList<NewScenariosClient::InteractionWork> m_works;

    Turn m_turn;
    /// Who has had a challenge today.
    Players m_challengers;
    Players m_accused;

    Player* m_shot = nullptr;
    Players m_rescued;

    FreeRoutine m_course;
};

} // namespace Dravelin::Local
