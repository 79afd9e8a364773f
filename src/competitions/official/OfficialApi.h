#pragma once

#include "api/UserBackend.h"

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

/// Reads what the backend keeps of official competitions.
class OfficialApi {
public:
    static constexpr int PageSize = 20;

    explicit OfficialApi(const UserBackend& backend);

    /// The places after rank `cursor`, -1 for the first; or all winners at once.
    Task<ApiResult<QList<OfficialRank>>> Rankings(int competition, int cursor, bool winners,
                                                  CancellationToken ct = {}) const;

private:
    UserBackend m_backend;
};

} // namespace Dravelin::Competitions
