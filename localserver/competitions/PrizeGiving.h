#pragma once

#include "core/Time.h"
#include "localserver/competitions/CompetitionDesk.h"
#include "localserver/competitions/Preparation.h"

namespace Dravelin::Local {

struct GameReport;
class GameServers;
class PrizeLedger;
class ResultsService;

/// Takes a public competition from the end of its game to the payment of its prizes. Of two players with one score, a
/// minute of judging by the game's moderators decides who is ahead, or else the lot. There are two such
/// whenever somebody made up has played.
class PrizeGiving : public QObject {
public:
    /// From the game's end to the judging. By then the backend has the report, and with it the players' names.
    static constexpr double PauseSeconds = 3;
    static constexpr int JudgingSeconds = 60;
    /// From each later stage to the next.
    static constexpr double SettlingSeconds = 1;

    explicit PrizeGiving(Services& services);

    /// Of the present stage. It goes by the servers' own time, which does not jump with the wall clock.
    double SecondsLeft(const QUuid& game) const;
    /// Ends the present stage.
    void Advance(const QUuid& game);
    /// The cards that the account has won, in the form of the awards that anybody may see. Oldest first.
    std::vector<Json> CardsOf(int userId) const;

private:
    using Answer = CompetitionDesk::Answer;

    void ServeRooms();

    void Begin(GameReport& report);
    /// Waits for the end of the present stage.
    void Wait(const QUuid& game);
    void Settle(Preparation& preparation);
    /// Writes the stage into the game's report, and tells the room of it.
    void Tell(const Preparation& preparation);

    Json StageOf(const Preparation& preparation) const;

    struct Countdown {
        Timer timer;
        /// By Time::Real().
        double end = 0;
    };

    Services& m_services;
    GameServers& m_games;
    PrizeLedger& m_ledger;
    ResultsService& m_results;
    /// Of the present stages, by game.
    std::map<QUuid, Countdown> m_countdowns;
};

} // namespace Dravelin::Local
