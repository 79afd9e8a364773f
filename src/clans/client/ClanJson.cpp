#include "clans/client/ClanJson.h"

#include <QRegularExpression>
#include <QSet>

namespace Dravelin::Clans::ClanJson {

namespace {

constexpr UpTo CodeLength(80);
constexpr UpTo TitleLength(300);
constexpr UpTo SourceLength(40);

struct Reward {
    int RewardType = 0;
    qint64 Amount = 0;
    RECORD(RewardType | Within(0, 4), Amount | AtLeast(0))
};

struct Rewarded {
    QList<Reward> Rewards;
    RECORD(Rewards | UpTo(16) | Distinct(&Reward::RewardType))
};

// What the rows of each section must hold.

struct AchievementRow {
    int Scope = 0;
    QString Code;
    QString Series;
    QString Title;
    qint64 Stage = 0;
    qint64 RequiredValue = 0;
    qint64 Progress = 0;
    bool CanClaim = false;
    std::optional<qint64> ClaimId;
    std::optional<QDateTime> ClaimedAtUtc;
    RECORD(Scope | Within(1, 1), Code | CodeLength | Filled(), Series | OneOf("ClanMinutes"),
           Title | TitleLength | Filled(), Stage | AtLeast(1), RequiredValue | AtLeast(1), Progress | AtLeast(0),
           CanClaim, ClaimId | AtLeast(1), ClaimedAtUtc | InUtc())

    std::string_view Contradiction() const {
        return ClaimId.has_value() != ClaimedAtUtc.has_value() ? "has only half of a claim" : "";
    }
};

struct ReceivedRow {
    qint64 AchievementId = 0;
    QString Code;
    QString Title;
    QDateTime ClaimedAtUtc;
    RECORD(AchievementId | AtLeast(1), Code | CodeLength | Filled(), Title | TitleLength | Filled(),
           ClaimedAtUtc | InUtc())
};

struct JournalRow {
    QDateTime CreatedAtUtc;
    std::optional<qint64> ActorUserId;
    std::optional<qint64> TargetUserId;
    std::optional<qint64> Amount;
    RECORD(CreatedAtUtc | InUtc(), ActorUserId | AtLeast(1), TargetUserId | AtLeast(1), Amount)
};

struct QuotaRow {
    int State = 0;
    int ReturnCount = 0;
    QString SourceType;
    bool IsAvailable = false;
    std::optional<QDateTime> AvailableAfterUtc;
    RECORD(State | Within(0, 3), ReturnCount | Within(0, 3), SourceType | SourceLength | Filled(), IsAvailable,
           AvailableAfterUtc | InUtc())
};

struct AssignmentRow {
    int UserId = 0;
    QString SourceType;
    int State = 0;
    bool IsCurrentMember = false;
    std::optional<QDateTime> GrantedAtUtc;
    std::optional<QDateTime> ImportedAtUtc;
    std::optional<QDateTime> VestsAtUtc;
    RECORD(UserId | AtLeast(1), SourceType | SourceLength | Filled(), State | Within(0, 2), IsCurrentMember,
           GrantedAtUtc | InUtc(), ImportedAtUtc | InUtc(), VestsAtUtc | InUtc())
};

struct DailyRow {
    qint64 GameCount = 0;
    qint64 GameSeconds = 0;
    RECORD(GameCount | AtLeast(0), GameSeconds | AtLeast(0))
};

struct ActivityRow {
    int UserId = 0;
    qint64 SortValue = 0;
    bool IsCurrentMember = false;
    RECORD(UserId | AtLeast(1), SortValue | AtLeast(0), IsCurrentMember)
};

// Other answers.

struct ClaimReceipt {
    qint64 Id = 0;
    int Scope = 0;
    int OwnerId = 0;
    int AchievementId = 0;
    RECORD(Id | AtLeast(1), Scope | Within(1, 1), OwnerId | AtLeast(1), AchievementId | AtLeast(1))
};

struct StoredTitle {
    int Id = 0;
    int ClanId = 0;
    int UserId = 0;
    QString ResponsibilityTitle;
    RECORD(Id | AtLeast(1), ClanId | AtLeast(1), UserId | AtLeast(1),
           ResponsibilityTitle | UpTo(80) | Dravelin::ResponsibilityTitle())
};

struct AnyReceipt {
    qint64 Id = 0;
    int ClanId = 0;
    RECORD(Id | AtLeast(1), ClanId | AtLeast(1))
};

struct OperationMark {
    QUuid OperationId;
    int ActorUserId = 0;
    RECORD(OperationId, ActorUserId | AtLeast(1))
};

struct TransferReceipt {
    int TargetUserId = 0;
    qint64 Amount = 0;
    QString SourceType;
    RECORD(TargetUserId | AtLeast(1), Amount, SourceType | OneOf("MemberTransfer"))
};

struct VipReceipt {
    int UserId = 0;
    qint64 QuotaUnitId = 0;
    int State = 0;
    QDateTime GrantedAtUtc;
    RECORD(UserId | AtLeast(1), QuotaUnitId | AtLeast(1), State | Within(0, 2), GrantedAtUtc | InUtc())
};

/// Reads the rows of one page. Each continues the list from the one before, and the first from `m_last`.
class RowReader {
public:
    RowReader(ClanSection section, ClanPageQuery last) : m_section(section), m_last(std::move(last)) {}

    ClanRow Read(const Json& data) {
        Require(data.is_object(), "A row must be an object.");
        ClanRow row{.Data = data};
        switch (m_section) {
        case ClanSection::Daily: ReadDay(row); break;
        case ClanSection::Activity: ReadActivity(row); break;
        default: ReadNumbered(row); break;
        }
        return row;
    }

private:
    void ReadDay(ClanRow& row) {
        row.Key = BusinessDate(row.Data, "BusinessDate");
        Require(!m_last.BeforeDate || row.Key < *m_last.BeforeDate, "The days are out of order.");
        m_last.BeforeDate = row.Key;
        ClanAnswers.ReadPart<DailyRow>(row.Data);
    }

    void ReadActivity(ClanRow& row) {
        const auto activity = ClanAnswers.ReadPart<ActivityRow>(row.Data);
        row.UserId = activity.UserId;
        row.Id = activity.UserId;
        row.Key = QString::number(activity.UserId);
        const bool goesOn =
            !m_last.AfterValue || activity.SortValue < *m_last.AfterValue ||
            (activity.SortValue == *m_last.AfterValue && m_last.AfterUserId && activity.UserId > *m_last.AfterUserId);
        Require(goesOn, "The members are out of order.");
        m_last.AfterValue = activity.SortValue;
        m_last.AfterUserId = activity.UserId;
        const QString date = BusinessDate(row.Data, "AsOfDate");
        Require(!m_last.AsOfDate || date == *m_last.AsOfDate, "The ranking is another day's.");
    }

    void ReadNumbered(ClanRow& row) {
        row.Id = ClanAnswers.Member<qint64>(row.Data, "Id", AtLeast(1));
        row.Key = QString::number(row.Id);
        if (m_section != ClanSection::Achievements)
            Require(m_last.LastId == -1 || row.Id < m_last.LastId, "The rows are out of order.");
        m_last.LastId = row.Id;
        switch (m_section) {
        case ClanSection::Achievements:
            ClanAnswers.ReadPart<AchievementRow>(row.Data);
            Rewards(row.Data);
            break;
        case ClanSection::Received:
            ClanAnswers.ReadPart<ReceivedRow>(row.Data);
            Rewards(row.Data);
            break;
        case ClanSection::Events: ReadJournal(row, "EventType"); break;
        case ClanSection::Treasury: ReadJournal(row, "SourceType"); break;
        case ClanSection::Quotas:
            Require(ClanAnswers.ReadPart<QuotaRow>(row.Data).IsAvailable || !m_last.AvailableOnly,
                    "The quota is not available.");
            break;
        case ClanSection::Assignments: row.UserId = ClanAnswers.ReadPart<AssignmentRow>(row.Data).UserId; break;
        default: break;
        }
    }

    static void ReadJournal(const ClanRow& row, std::string_view typeName) {
        ClanAnswers.Member<QString>(row.Data, typeName, CodeLength, Filled());
        ClanAnswers.ReadPart<JournalRow>(row.Data);
    }

    const ClanSection m_section;
    ClanPageQuery m_last;
};

auto PlaceOf(const ClanMember& member, ClanMemberSort sort) {
    return std::pair(sort == ClanMemberSort::Role ? member.UserType : 0, member.Id);
}

} // namespace

Clan Summary(const QString& text, int clan) {
    const Json summary = ClanAnswers.Parse(text);
    Require(ClanAnswers.Member<int>(summary, "id", AtLeast(1)) == clan, "The summary is another clan's.");
    return FromJson<Clan>(summary);
}

ClanStats Stats(const QString& text, int clan) {
    const auto stats = ClanAnswers.Read<ClanStats>(text);
    Require(stats.ClanId == clan, "The statistics are another clan's.");
    return stats;
}

ClanMembersPage Members(const QString& text, int clan, ClanMemberSort sort, const std::optional<QString>& previous) {
    auto page = ClanAnswers.Read<ClanMembersPage>(text);
    Require(!page.HasMore || page.Cursor != previous, "The list does not go on.");
    Require(std::ranges::all_of(page.Items, [&](const ClanMember& member) { return member.ClanId == clan; }),
            "A member is another clan's.");
    Require(std::ranges::is_sorted(page.Items, {}, [&](const ClanMember& member) { return PlaceOf(member, sort); }),
            "The members are out of order.");
    if (page.Viewer && !page.Viewer->IsMember())
        page.Viewer.reset();
    return page;
}

QList<ClanRow> Page(const QString& text, ClanSection section, const ClanPageQuery& query) {
    constexpr size_t longestCatalogue = 512;
    const Json list = ClanAnswers.Parse(text);
    const size_t most = section == ClanSection::Achievements ? longestCatalogue : ClanPageQuery::Size;
    Require(list.is_array() && list.size() <= most, "Invalid page of clan records.");
    RowReader reader(section, query);
    QList<ClanRow> rows;
    QSet<QString> keys;
    for (const Json& data : list) {
        rows.append(reader.Read(data));
        keys.insert(rows.last().Key);
    }
    Require(keys.size() == rows.size(), "Two rows have one key.");
    return rows;
}

ClanEligibility Eligibility(const QString& text, int user) {
    const auto eligibility = ClanAnswers.Read<ClanEligibility>(text);
    Require(eligibility.UserId == user, "The answer is about another member.");
    return eligibility;
}

QString Responsibility(const QString& text, int clan, int membership, int user) {
    const auto stored = ClanAnswers.Read<StoredTitle>(text);
    Require(stored.Id == membership && stored.ClanId == clan && stored.UserId == user,
            "The answer is about another member.");
    return stored.ResponsibilityTitle;
}

qint64 Claim(const QString& text, int clan, int achievement) {
    const Json json = ClanAnswers.Parse(text);
    const auto receipt = ClanAnswers.ReadPart<ClaimReceipt>(json);
    Require(receipt.OwnerId == clan && receipt.AchievementId == achievement, "The receipt is for another claim.");
    return Rewards(json);
}

Json Receipt(const QString& text, const ClanOperation& operation, bool isReadAgain) {
    const Json json = ClanAnswers.Parse(text);
    bool fits = ClanAnswers.ReadPart<AnyReceipt>(json).ClanId == operation.ClanId;
    if (isReadAgain || operation.Kind == ClanOperationKind::Transfer) {
        const auto mark = ClanAnswers.ReadPart<OperationMark>(json);
        fits = fits && mark.OperationId == operation.OperationId && mark.ActorUserId == operation.ActorId;
    }
    if (operation.Kind == ClanOperationKind::Transfer) {
        // A row of the treasury's ledger, from which the gems have gone.
        const auto transfer = ClanAnswers.ReadPart<TransferReceipt>(json);
        fits = fits && transfer.TargetUserId == operation.UserId && transfer.Amount == -operation.Value;
    } else {
        const auto grant = ClanAnswers.ReadPart<VipReceipt>(json);
        fits = fits && grant.UserId == operation.UserId && grant.QuotaUnitId == operation.Value;
    }
    Require(fits, "The receipt is for another operation.");
    return json;
}

qint64 Rewards(const Json& row) {
    constexpr int diamonds = 1;
    const QList<Reward> rewards = ClanAnswers.ReadPart<Rewarded>(row).Rewards;
    const auto found = std::ranges::find(rewards, diamonds, &Reward::RewardType);
    return found == rewards.end() ? 0 : found->Amount;
}

QString BusinessDate(const Json& row, std::string_view name) {
    static const QRegularExpression form(R"(^(\d{4}-\d\d-\d\d)(T00:00:00(\.0{1,7})?)?\z)");
    const QString day = form.match(ClanAnswers.Member<QString>(row, name)).captured(1);
    Require(QDate::fromString(day, Qt::ISODate).isValid(), "A business date must be a day.");
    return day;
}

QString Error(const QString& text) {
    try {
        return ClanAnswers.Member<std::optional<QString>>(ClanAnswers.Parse(text), "Code", UpTo(120))
            .value_or(QString());
    } catch (const JsonError&) {
        return {};
    }
}

} // namespace Dravelin::Clans::ClanJson
