#include "social/profile/collections/ProfileCollectionsClient.h"

#include "account/ShopCatalogPolicy.h"
#include "core/Contract.h"
#include "protocol/records/PersonalAchievements.h"

namespace Dravelin::ProfileCollections {

namespace {

using Client = ProfileCollectionsClient;

constexpr ServiceCodes Codes{"Collection read cancelled.", "Invalid profile collection response."};
constexpr Contract Answers;
constexpr UpTo FullPage(Client::PageSize);
constexpr UpTo DateLength(64);

struct OwnedRow {
    qint64 id = 0;
    int groupId = 0;
    int itemId = 0;
    bool isActive = false;
    QString updatedAt;
    RECORD(id | AtLeast(1), groupId | AtLeast(0), itemId, isActive, updatedAt | DateLength | DateText())

    std::string_view Contradiction() const {
        return itemId < 0 && groupId != CustomizationGroup::Avatar ? "has no such item" : "";
    }
};

struct OwnedPage {
    int targetUserId = 0;
    QList<OwnedRow> items;
    bool hasMore = false;
    std::optional<qint64> nextLastId;
    RECORD(targetUserId, items | FullPage | Descending(&OwnedRow::id) | Distinct(&OwnedRow::itemId), hasMore,
           nextLastId)

    std::string_view Contradiction() const {
        const std::optional<qint64> last = items.isEmpty() ? std::nullopt : std::optional(items.last().id);
        return nextLastId != last || hasMore != (items.size() == Client::PageSize) ? "does not lead to its next page"
                                                                                   : "";
    }
};

struct ReceivedRow {
    qint64 id = 0;
    int AchievementId = 0;
    AchievementSeries Series = AchievementSeries::Playing;
    QString Code;
    QString Title;
    int ImageCode = 0;
    int Stage = 0;
    QString ClaimedAtUtc;
    QList<AchievementReward> Rewards;
    RECORD(id | AtLeast(1), AchievementId | AtLeast(1), Series, Code | Filled() | UpTo(80),
           Title | Filled() | UpTo(160), ImageCode | AtLeast(0), Stage | AtLeast(1),
           ClaimedAtUtc | DateLength | InUtc(),
           Rewards | UpTo(PersonalAchievement::MaxRewards) | Distinct(&AchievementReward::Type))
};

struct ReceivedPage {
    QList<ReceivedRow> items;
    RECORD(items | FullPage | Descending(&ReceivedRow::id) | Distinct(&ReceivedRow::AchievementId))
};

struct AwardRow {
    qint64 awardId = 0;
    int recipientUserId = 0;
    QString grantState;
    int cardId = 0;
    std::optional<int> imageCode;
    QString title;
    std::optional<QString> cardName;
    int rank = 0;
    qint64 diamonds = 0;
    QString grantedAtUtc;
    RECORD(awardId | AtLeast(1), recipientUserId, grantState | OneOf("Granted"), cardId | AtLeast(1),
           imageCode | AtLeast(0), title | OrDefault() | UpTo(300), cardName | UpTo(300), rank | Within(1, 100),
           diamonds | AtLeast(0), grantedAtUtc | DateLength | InUtc())
};

struct AwardPage {
    QList<AwardRow> items;
    bool hasMore = false;
    std::optional<qint64> nextLastId;
    RECORD(items | FullPage | Descending(&AwardRow::awardId), hasMore, nextLastId)

    std::string_view Contradiction() const {
        const bool leadsOn = items.size() == Client::PageSize && nextLastId == items.last().awardId;
        return hasMore ? (leadsOn ? "" : "does not lead to its next page")
                       : (nextLastId ? "leads to a page that is not there" : "");
    }
};

struct AwardAnswer {
    bool success = false;
    AwardPage data;
    RECORD(success, data)
};

struct Question {
    ProfileCollectionKind kind;
    int target;
    int filter;
    std::optional<qint64> last;
};

/// Empty for a page that there is not.
QString Path(const Question& question) {
    const auto& [kind, target, filter, last] = question;
    const int filters = kind == ProfileCollectionKind::Ownership      ? int(CustomizationGroup::Count)
                        : kind == ProfileCollectionKind::Achievements ? int(Client::Series.size())
                                                                      : filter + 1;
    if (target < 1 || filter < 0 || filter >= filters || (last && *last < 1))
        return {};
    const QString next = last ? QString("&lastId=%1").arg(*last) : QString();
    switch (kind) {
    case ProfileCollectionKind::Ownership:
        return QString("user-customizations/users/%1/items?groupId=%2&pageSize=%3")
                   .arg(target)
                   .arg(filter)
                   .arg(Client::PageSize) +
               next;
    case ProfileCollectionKind::Achievements:
        return QString("achievements/users/%1/received?series=%2&count=%3&lastId=%4")
            .arg(target)
            .arg(Client::Series[filter])
            .arg(Client::PageSize)
            .arg(last.value_or(-1));
    case ProfileCollectionKind::CompetitionAwards:
        return QString("public-competitions/users/%1/awards?hasCard=true&count=%2").arg(target).arg(Client::PageSize) +
               next;
    }
    return {};
}

ProfileCollectionPage ReadOwned(const QString& text, const Question& question) {
    const auto answer = Answers.Read<OwnedPage>(text);
    Require(answer.targetUserId == question.target, "The items are another player's.");
    ProfileCollectionPage page{.Next = answer.nextLastId, .HasMore = answer.hasMore};
    for (const OwnedRow& row : answer.items) {
        Require(row.groupId == question.filter, "The items are of another group.");
        page.Items.append(
            {.Id = row.id, .Group = row.groupId, .ItemId = row.itemId, .Active = row.isActive, .Date = row.updatedAt});
    }
    return page;
}

ProfileCollectionPage ReadReceived(const QString& text, const Question& question) {
    const QList<ReceivedRow> rows = Answers.ReadPart<ReceivedPage>({{"items", Answers.Parse(text)}}).items;
    ProfileCollectionPage page{.HasMore = rows.size() == Client::PageSize};
    for (const ReceivedRow& row : rows) {
        Require(int(row.Series) == question.filter, "The achievements are of another series.");
        page.Next = row.id;
        page.Items.append({.Id = row.id,
                           .Group = question.filter,
                           .ItemId = row.AchievementId,
                           .ImageCode = row.ImageCode,
                           .Code = row.Code,
                           .Title = row.Title,
                           .Date = row.ClaimedAtUtc,
                           .Diamonds = DiamondsIn(row.Rewards)});
    }
    return page;
}

ProfileCollectionPage ReadAwards(const QString& text, const Question& question) {
    const auto answer = Answers.Read<AwardAnswer>(text);
    Require(answer.success, "The awards were refused.");
    ProfileCollectionPage page{.Next = answer.data.nextLastId, .HasMore = answer.data.hasMore};
    for (const AwardRow& row : answer.data.items) {
        Require(row.recipientUserId == question.target, "The awards are another player's.");
        page.Items.append(
            {.Id = row.awardId,
             .ItemId = row.cardId,
             .Rank = row.rank,
             .ImageCode = row.imageCode,
             .Title = row.title.trimmed().isEmpty() ? row.cardName.value_or("کارت رقابت عمومی") : row.title,
             .Date = row.grantedAtUtc,
             .Diamonds = row.diamonds});
    }
    return page;
}

ProfileCollectionPage ReadPage(const QString& text, const Question& question) {
    const ProfileCollectionPage page = question.kind == ProfileCollectionKind::Ownership ? ReadOwned(text, question)
                                       : question.kind == ProfileCollectionKind::Achievements
                                           ? ReadReceived(text, question)
                                           : ReadAwards(text, question);
    Require(page.Items.isEmpty() || !question.last || page.Items.first().Id < *question.last,
            "The page does not continue the list.");
    return page;
}

} // namespace

ProfileCollectionsClient::ProfileCollectionsClient(const UserBackend& backend) : m_backend(backend, Codes) {}

Task<ApiResult<ProfileCollectionPage>> ProfileCollectionsClient::ReadAsync(ProfileCollectionKind kind, int target,
                                                                           int filter, std::optional<qint64> last,
                                                                           CancellationToken ct) const {
    const Question question{kind, target, filter, last};
    const QString path = Path(question);
    if (path.isEmpty())
        return RefuseCall<ProfileCollectionPage>("Invalid profile collection request.");
    return m_backend.Read(path, ct, [=](const QString& answer) { return ReadPage(answer, question); });
}

} // namespace Dravelin::ProfileCollections
