#pragma once

#include "core/Contract.h"

namespace Dravelin {

/// Every answer of the newer clan service keeps to this.
inline constexpr Contract ClanAnswers{.maxLength = 2 * 1024 * 1024, .maxDepth = 20};

enum class ClanSection { Achievements, Received, Events, Treasury, Quotas, Assignments, Daily, Activity, Overview };

/// By rank, or by the membership's id.
enum class ClanMemberSort { Role, Legacy };

/// A member's responsibility is one line of plain text. Emoji and the zero-width non-joiner are allowed.
bool ValidResponsibility(const QString& title);

struct ResponsibilityTitle : Detail::Rule {
    std::string_view ProblemWith(const QString& title) const {
        return ValidResponsibility(title) ? "" : "must be one line of plain text";
    }
};

/// How an account belongs to a clan, or asks to.
struct ClanMembership {
    /// A lower number is a higher rank.
    enum Rank { Creator, Leader, CoLeader, Vip, SeniorMember, OrdinaryMember };
    static constexpr int Accepted = 1;

    int Id = 0;
    int UserId = 0;
    /// A `Rank`; only members have one.
    int UserType = -1;
    int JoinedRequested = 0;

    bool IsMember() const { return JoinedRequested == Accepted; }

    static void Fields(auto& self, auto&& field) {
        ClanMembership& membership = Detail::Writable(self);
        field("Id", membership.Id | AtLeast(1));
        field("UserId", membership.UserId | AtLeast(1));
        field("UserType", membership.UserType | OrDefault());
        field("JoinedRequested", membership.JoinedRequested | Within(-1, Accepted));
    }
    std::string_view Contradiction() const {
        return IsMember() && (UserType < Creator || UserType > OrdinaryMember) ? "has no known rank" : "";
    }
};

struct ClanMember : ClanMembership {
    int ClanId = 0;
    int RoomCreated = 0;
    std::optional<QString> Name;
    std::optional<QString> Avatar;
    /// Shown beside the member; gives no rights.
    QString Responsibility;
    bool CanCreateRoom = false;

    static void Fields(auto& self, auto&& field) {
        ClanMembership::Fields(self, field);
        ClanMember& member = Detail::Writable(self);
        field("ClanId", member.ClanId | AtLeast(1));
        field("DisplayName", member.Name | UpTo(1000));
        field("Avatar", member.Avatar | UpTo(30));
        field("ResponsibilityTitle", member.Responsibility | UpTo(80) | ResponsibilityTitle());
        field("RoomCreated", member.RoomCreated | AtLeast(0));
        field("CanCreateRoom", member.CanCreateRoom);
    }
    std::string_view Contradiction() const { return IsMember() ? ClanMembership::Contradiction() : "is no member"; }
};

/// A page of a clan's members, with what the asking account may do there.
struct ClanMembersPage {
    static constexpr int Size = 32;

    /// Changes with the list.
    qint64 Revision = 0;
    bool HasMore = false;
    bool VipEnabled = false;
    /// May say what the members look after.
    bool CanEdit = false;
    /// May give gems out of the treasury, and claim achievements for it.
    bool CanTransfer = false;
    /// May give members the clan's quotas of VIP.
    bool CanAssign = false;
    /// Where the next page begins.
    std::optional<QString> Cursor;
    /// None when the account is no member.
    std::optional<ClanMembership> Viewer;
    QList<ClanMember> Items;

    static void Fields(auto& self, auto&& field) {
        ClanMembersPage& page = Detail::Writable(self);
        field("Revision", page.Revision | AtLeast(0));
        field("HasMore", page.HasMore);
        field("NextCursor", page.Cursor | UpTo(256));
        field("VipAssignmentEnabled", page.VipEnabled);
        field("CanEditResponsibilities", page.CanEdit);
        field("CanTransferTreasury", page.CanTransfer);
        field("CanAssignVip", page.CanAssign);
        field("ViewerMembership", page.Viewer | Present());
        field("Items", page.Items | UpTo(Size) | Distinct(&ClanMember::Id) | Distinct(&ClanMember::UserId));
    }
    std::string_view Contradiction() const {
        const int rank = Viewer && Viewer->IsMember() ? Viewer->UserType : ClanMembership::OrdinaryMember;
        if (CanEdit && rank > ClanMembership::Leader)
            return "lets a member of low rank edit";
        if ((CanTransfer || CanAssign) && rank != ClanMembership::Creator)
            return "lets another than the creator spend";
        if (CanAssign && !VipEnabled)
            return "allows to assign what is switched off";
        const bool leadsOn = !Items.isEmpty() && Cursor && !Cursor->isEmpty();
        return (HasMore ? leadsOn : !Cursor) ? "" : "does not lead to its next page";
    }
};

struct ClanStats {
    int ClanId = 0;
    qint64 TreasuryDiamonds = 0;
    qint64 AchievementQuotaTotal = 0;
    qint64 AchievementQuotaRemaining = 0;
    qint64 AvailableQuotaCount = 0;
    qint64 LockedQuotaCount = 0;
    qint64 GameCount = 0;
    qint64 GameSeconds = 0;
    qint64 ActiveDays = 0;
    qint64 CurrentMemberCount = 0;
    qint64 ActiveMembers7Days = 0;
    qint64 ActiveMembers30Days = 0;
    qint64 CityWins = 0;
    qint64 DerazWins = 0;
    qint64 IndependentWins = 0;
    qint64 DailyActivityPoints = 0;
    qint64 NextTenureActiveDay = 0;
    QDateTime ServerNowUtc;

    // None while there is nothing to reckon them from.
    std::optional<double> GamesPerActiveDay;
    std::optional<double> AverageGameMinutes;
    std::optional<double> RatingAverage;
    std::optional<double> RatingVoteCount;
    std::optional<double> PointsTowardNextDailyQuota;

    RECORD(ClanId | AtLeast(1), TreasuryDiamonds | AtLeast(0), AchievementQuotaTotal | AtLeast(0),
           AchievementQuotaRemaining | AtLeast(0), AvailableQuotaCount | AtLeast(0), LockedQuotaCount | AtLeast(0),
           GameCount | AtLeast(0), GameSeconds | AtLeast(0), ActiveDays | AtLeast(0), CurrentMemberCount | AtLeast(0),
           ActiveMembers7Days | AtLeast(0), ActiveMembers30Days | AtLeast(0), CityWins | AtLeast(0),
           DerazWins | AtLeast(0), IndependentWins | AtLeast(0), DailyActivityPoints | AtLeast(0),
           NextTenureActiveDay | AtLeast(0), ServerNowUtc | InUtc(), GamesPerActiveDay, AverageGameMinutes,
           RatingAverage, RatingVoteCount, PointsTowardNextDailyQuota)
};

/// Whether a member may be given VIP.
struct ClanEligibility {
    int UserId = 0;
    bool Eligible = false;
    qint64 RequiredActivityMinutes = 0;
    qint64 CurrentActivityMinutes = 0;
    /// A code, when not eligible.
    std::optional<QString> Reason;

    RECORD(UserId | AtLeast(1), Eligible, RequiredActivityMinutes | AtLeast(0), CurrentActivityMinutes | AtLeast(0),
           Reason | UpTo(1000))
};

/// Where a page of a clan's records begins, and what it holds.
struct ClanPageQuery {
    static constexpr int Size = 30;

    /// The id of the last row shown; -1 asks for the first page.
    qint64 LastId = -1;
    /// The daily section goes on before this day, written "yyyy-MM-dd".
    std::optional<QString> BeforeDate;

    // The activity section goes on after the last row's value and member.
    std::optional<QString> AsOfDate;
    int Metric = 0;
    /// 0 (all time), 7 or 30.
    int Days = 0;
    std::optional<qint64> AfterValue;
    std::optional<int> AfterUserId;

    /// Only quotas that can be assigned now.
    bool AvailableOnly = false;
};

/// One of a clan's records. What its section demands has been checked; the rest is read when it is shown, and may throw
/// a JsonError.
struct ClanRow {
    Json Data;
    qint64 Id = 0;
    /// Whose profile the row leads to, or 0.
    int UserId = 0;
    /// No other row of the page has it.
    QString Key;

    QString Text(std::string_view key) const {
        return ClanAnswers.Member<std::optional<QString>>(Data, key, UpTo(1000)).value_or(QString());
    }
    qint64 Number(std::string_view key) const { return ClanAnswers.Member<qint64>(Data, key, AtLeast(0)); }
    /// May be negative, as the amount of an event.
    std::optional<qint64> OptionalNumber(std::string_view key) const {
        return ClanAnswers.Member<std::optional<qint64>>(Data, key);
    }
    bool Flag(std::string_view key) const { return ClanAnswers.Member<bool>(Data, key); }
    std::optional<QDateTime> Date(std::string_view key) const {
        return ClanAnswers.Member<std::optional<QDateTime>>(Data, key, InUtc());
    }
};

} // namespace Dravelin
