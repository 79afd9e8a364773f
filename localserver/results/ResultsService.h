#pragma once

#include "localserver/results/GameReport.h"
#include "localserver/service/Services.h"

namespace Dravelin::Local {

/// Keeps a report of every finished game that somebody took part in or watched, and answers for scoreboards, own
/// results, the history and the votes.
class ResultsService : public QObject {
    Q_OBJECT

public:
    /// How long a report takes after the game's end.
    static constexpr double WorkSeconds = 2;

    explicit ResultsService(Services& services);

    /// Also before the backend gives it out. Null when there is none.
    GameReport* ReportOf(const QUuid& game);

signals:
    /// A game is decided. What is changed now is saved with its winnings.
    void reported(Dravelin::Local::GameReport& report);

private:
    void Keep(const GameStory& story);
    GameReport* Find(const Request& request);
    bool IsReady(const GameReport& report) const;

    Response History(const Account& account, const Request& request) const;
    Response Vote(GameReport& report, int userId, const Request& request);

    AccountStore& m_accounts;
    /// Oldest first.
    QList<GameReport> m_reports;
    /// When the latest reports are ready, by Time::Real().
    QHash<QUuid, double> m_readyTimes;
};

} // namespace Dravelin::Local
