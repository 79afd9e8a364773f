#pragma once

#include "api/UserTransport.h"

namespace Dravelin::Competitions {

/// A player's place in an official competition.
struct OfficialRank {
    int UserId = 0;
    int Rank = 0;
    int Avatar = 0;
    int Games = 0;
    qint64 Score = 0;
    QString Name;
    /// As it was recorded with the place; what it says is not read.
    std::optional<QString> Prize;

    static void Fields(auto& self, auto&& field) {
        field("UserId", self.UserId | AtLeast(1));
        field("Rank", self.Rank | AtLeast(1));
        field("Avatar", self.Avatar | AtLeast(0));
        field("GamesCount", self.Games | AtLeast(0));
        field("TotalScore", self.Score);
        field("DisplayName", self.Name | UpTo(200));
        field("PrizeSnapshotJson", self.Prize | UpTo(16'384));
    }
};

/// Reads what the backend keeps of official competitions. An answer that breaks its contract is refused whole by a
/// JsonError; one that failed throws a std::runtime_error with the code "OfficialRankingUnavailable".
class OfficialApi {
public:
    static constexpr int PageSize = 20;

    explicit OfficialApi(std::shared_ptr<IUserTransport> transport) : m_transport(std::move(transport)) {}

    /// The places after rank `cursor`, -1 for the first; or all winners at once.
    Task<QList<OfficialRank>> Rankings(int competition, int cursor, bool winners, QString token,
                                       CancellationToken ct) const {
        return Rankings(m_transport, competition, cursor, winners, std::move(token), std::move(ct));
    }

private:
    static Task<QList<OfficialRank>> Rankings(std::shared_ptr<IUserTransport> transport, int competition, int cursor,
                                              bool winners, QString token, CancellationToken ct);

    std::shared_ptr<IUserTransport> m_transport;
};

} // namespace Dravelin::Competitions
