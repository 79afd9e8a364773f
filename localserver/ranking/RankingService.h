#pragma once

#include "localserver/service/Services.h"

namespace Dravelin::Local {

/// Answers the newer leaderboards: of the players, the hosts, and the official and public competitions. Accounts stand
/// among made-up players, each with a score that follows from the counters and the competition.
class RankingService : public QObject {
public:
    /// The official event in which everybody may have a room.
    static constexpr int OpenEvent = 42;
    static constexpr auto TitleOfOpenEvent = "لیگ زمستانی";

    explicit RankingService(Services& services);

    /// Publishes the public boards anew: whoever is reading one must begin again.
    void PublishBoards() { ++m_snapshot; }

private:
    struct Row {
        int id = 0;
        bool isClan = false;
        QString name;
        int avatar = 0;
        qint64 score = 0;
        qint64 games = 0;
    };
    using Score = std::function<qint64(const LoginData&)>;

    /// Best first.
    QList<Row> Ranked(const Score& scoreOf, const Score& gamesOf) const;
    QList<LoginData> Players() const;

    Response ListPlayers(const Request& request) const;
    Response ListHosts(const Request& request) const;
    Response ListOfficial(const Request& request) const;
    Response ListWinners(const Request& request) const;
    QList<Row> RankedIn(int competition, int periodType) const;
    Response ListPublic(const Request& request) const;

    AccountStore& m_accounts;
    int m_snapshot = 1;
};

} // namespace Dravelin::Local
