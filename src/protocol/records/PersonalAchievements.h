#pragma once

#include "core/Record.h"

namespace Dravelin {

enum class AchievementSeries { Playing, Hosting, Wins, Vip };
constexpr std::array<std::string_view, 4> NamesOf(AchievementSeries) {
    return {"Playing", "Hosting", "Wins", "Vip"};
}

struct AchievementReward {
    static constexpr int Diamond = 1;
    /// Changes the account's type.
    static constexpr int SpecialAccess = 2;

    int Type = 0;
    qint64 Amount = 0;
    QString Title;

    static void Fields(auto& self, auto&& field) {
        field("RewardType", self.Type | Within(0, 4));
        field("Amount", self.Amount | AtLeast(0));
        field("Title", self.Title | OrDefault() | UpTo(500));
    }

    std::string_view Contradiction() const {
        constexpr int neverPaid = 3;
        if (Type == neverPaid)
            return "is a reward of a kind that nobody is paid";
        return Type == Diamond && !std::in_range<int>(Amount) ? "pays more than a wallet holds" : "";
    }
};

/// A list of rewards has each kind at most once.
inline int DiamondsIn(const QList<AchievementReward>& rewards) {
    const auto diamonds = std::ranges::find(rewards, AchievementReward::Diamond, &AchievementReward::Type);
    return diamonds == rewards.end() ? 0 : int(diamonds->Amount);
}

/// An achievement as it stands for the signed-in player.
struct PersonalAchievement {
    static constexpr int MaxCount = 512;
    static constexpr int MaxRewards = 16;

    int Id = 0;
    /// Stays the same when the server numbers its achievements anew.
    QString Code;
    AchievementSeries Series = AchievementSeries::Playing;
    /// Within its series, from 1.
    int Stage = 1;
    QString Title;
    QString Description;
    int ImageCode = 0;
    qint64 Required = 1;
    qint64 Progress = 0;
    std::optional<qint64> ClaimId;
    std::optional<QDateTime> ClaimedAt;
    bool CanClaim = false;
    QList<AchievementReward> Rewards;
    /// 0: it is a player's own, as all here are.
    int Scope = 0;

    bool Claimed() const { return ClaimId.has_value(); }
    /// Where the client lists it.
    int Group() const { return Series == AchievementSeries::Hosting ? 1 : Series == AchievementSeries::Wins ? 2 : 0; }
    int Diamonds() const { return DiamondsIn(Rewards); }

    static void Fields(auto& self, auto&& field) {
        field("Id", self.Id | AtLeast(1));
        field("Code", self.Code | Filled() | UpTo(80));
        field("Series", self.Series);
        field("Stage", self.Stage | AtLeast(1));
        field("Title", self.Title | Filled() | UpTo(160));
        field("Description", self.Description | OrDefault() | UpTo(1000));
        field("ImageCode", self.ImageCode | AtLeast(0));
        field("RequiredValue", self.Required | AtLeast(1));
        field("Progress", self.Progress | AtLeast(0));
        field("ClaimId", self.ClaimId | AtLeast(1));
        field("ClaimedAtUtc", self.ClaimedAt | InUtc());
        field("CanClaim", self.CanClaim);
        field("Rewards", self.Rewards | UpTo(MaxRewards) | Distinct(&AchievementReward::Type));
        field("Scope", self.Scope | Within(0, 0));
    }

    std::string_view Contradiction() const {
        if (ClaimId.has_value() != ClaimedAt.has_value())
            return "has only half of a claim";
        return CanClaim && (Claimed() || Progress < Required) ? "cannot be claimed, but says so" : "";
    }
};

/// What the server keeps of a claim.
struct AchievementReceipt {
    qint64 Id = 0;
    int UserId = 0;
    int AchievementId = 0;
    /// At the time of the claim.
    qint64 Progress = 0;
    QDateTime ClaimedAt;
    QList<AchievementReward> Rewards;
    int Scope = 0;

    int Diamonds() const { return DiamondsIn(Rewards); }

    static void Fields(auto& self, auto&& field) {
        field("Id", self.Id | AtLeast(1));
        field("OwnerId", self.UserId | AtLeast(1));
        field("AchievementId", self.AchievementId | AtLeast(1));
        field("ProgressAtClaim", self.Progress | AtLeast(0));
        field("ClaimedAtUtc", self.ClaimedAt | InUtc());
        field("Rewards", self.Rewards | UpTo(PersonalAchievement::MaxRewards) | Distinct(&AchievementReward::Type));
        field("Scope", self.Scope | Within(0, 0));
    }
};

} // namespace Dravelin
