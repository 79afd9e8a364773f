/*
 * Turns requests about clans into reads and changes of the ClanEntry objects that ClanHall holds.
 * The constructor registers the routes and subscribes to finished games; from then on the work
 * starts in a request handler or in CountGame. Routes with a clan in their path pass through
 * ServeClan, which finds the entry, while Transfer and Grant take the clan from the request body.
 * The record lists rely on rows having been appended in ascending Id order, and totals are worked
 * out afresh by Statistics instead of being stored. Requests that write make their checks first,
 * change the entry next and call Save last.
 */
#include "localserver/clans/ClanOffice.h"

#include "core/Time.h"
#include "localserver/backend/Backend.h"
#include "localserver/clans/ClanCatalogue.h"
#include "localserver/clans/ClanHall.h"
#include "localserver/https/Replies.h"
#include "localserver/results/ResultsService.h"
#include "protocol/AccessType.h"

namespace Dravelin::Local {

namespace {

// Both the default and the upper limit for Newest, which clamps a requested count into 1 to 30.
// The daily and activity lists are cut at the same length.
constexpr int PageSize = 30;
constexpr int MembersOnPage = 32;
// Compared with playing and hosting minutes added together. Exactly 60 is enough, since Obstacle
// refuses only what is below it.
constexpr int MinutesForVip = 60;
constexpr int DaysToVest = 60;
constexpr int LongestTitle = 80;
constexpr int GamesForPoint = 3;

constexpr auto CreatorRequired = "CLAN_CREATOR_REQUIRED";
constexpr auto NotAMember = "RECIPIENT_NOT_A_CURRENT_MEMBER";

Response Refused(int status, const char* code) {
    return Response::FromJson({{"Code", code}}, status);
}

// Amount is 64 bits wide although balances of players are ints, so that a number too large for an
// int can still be read and then refused by the range check in Transfer.
struct TransferOrder {
    QUuid OperationId;
    int ClanId = 0;
    int TargetUserId = 0;
    qint64 Amount = 0;

    RECORD(OperationId | Present(), ClanId | Present(), TargetUserId | Present(), Amount | Present())
};

// QuotaId picks one VipQuota row of the clan. The receipt keeps the same number as QuotaUnitId,
// which is why Grant hands it to Repeated under that name.
struct GrantOrder {
    QUuid OperationId;
    int ClanId = 0;
    int UserId = 0;
    qint64 QuotaId = 0;

    RECORD(OperationId | Present(), ClanId | Present(), UserId | Present(), QuotaId | Present())
};

struct TitleOrder {
    QString ResponsibilityTitle;
    RECORD(ResponsibilityTitle | Present())
};

struct ClaimOrder {
    int AchievementId = 0;
    RECORD(AchievementId | Present())
};

/// One line of plain text.
bool IsPlainTitle(const QString& title) {
    // The zero-width non-joiner is a format character, which isPrint rejects, yet Persian spelling
    // needs it inside words. It is therefore let through by name; other format characters, such as
    // the zero-width joiner, stay refused.
    constexpr char32_t nonJoiner = 0x200C;
    // Checked as whole code points, because a character outside the basic plane is two surrogates
    // in a QString and neither half is printable by itself.
    const QList<uint> characters = title.toUcs4();
    // The length is in UTF-16 units, so an emoji outside the basic plane counts as two of the 80.
    // An empty title passes, which lets SetTitle clear one. Line and paragraph separators need
    // their own test because isPrint accepts them, while an ordinary newline already fails as a
    // control character.
    return title.size() <= LongestTitle && std::ranges::all_of(characters, [](char32_t character) {
               const QChar::Category category = QChar::category(character);
               return character == nonJoiner ||
                      (QChar::isPrint(character) && character != '<' && character != '>' &&
                       category != QChar::Separator_Line && category != QChar::Separator_Paragraph);
           });
}

/// The rows before the request's "lastId", newest first.
template <class Row>
QList<Row> Newest(const QList<Row>& rows, const Request& request, auto matches) {
    // A missing or unreadable "lastId" becomes 0, which means no limit, so the first page starts
    // at the newest row.
    const qint64 lastId = request.Value("lastId").toLongLong();
    const int count = std::clamp(request.Number("count").value_or(PageSize), 1, PageSize);
    QList<Row> page;
    // Walking backwards gives newest first only because rows are appended with growing ids. The
    // filter runs before the page is counted: with count 10 and a filter, the page holds ten
    // matching rows if there are that many, not what is left of the last ten.
    for (auto row = rows.crbegin(); row != rows.crend() && page.size() < count; ++row) {
        if ((lastId <= 0 || row->Id < lastId) && matches(*row))
            page.append(*row);
    }
    return page;
}

template <class Row>
QList<Row> Newest(const QList<Row>& rows, const Request& request) {
    return Newest(rows, request, [](const Row&) { return true; });
}

// Works for any list of ClanEntry whose rows have an OperationId; the member pointer chooses
// between moves and assignments. The result is a null Json when no clan has the operation, and
// callers test for that with is_null.
template <class Receipt>
Json ReceiptIn(const QList<ClanEntry>& entries, QList<Receipt> ClanEntry::* receipts, const QUuid& operation) {
    for (const ClanEntry& entry : entries) {
        const auto found = std::ranges::find(entry.*receipts, operation, &Receipt::OperationId);
        if (found != (entry.*receipts).end())
            return ToJson(*found);
    }
    return {};
}

} // namespace

// The handlers and the game subscription all keep a pointer to this object, so it has to live as
// long as requests can be served. The references to the hall and the backend are set before the
// first route is registered.
ClanOffice::ClanOffice(Services& services)
    : m_services(services), m_hall(services.Get<ClanHall>()), m_backend(services.Get<Backend>()) {
    ServeMembers();
    ServeRecords();
    ServeAchievements();
    ServeEconomy();
    connect(&services.Get<ResultsService>(), &ResultsService::reported, this, &ClanOffice::CountGame);
}

// The entry is looked up anew for each request, so no handler holds a pointer to a clan between
// calls. The handler gets a reference to the hall's own entry: a change takes effect at once, but
// the handler must call Save itself. Nothing here checks the sender's rank, so a handler that
// needs one has to ask RankOf.
void ClanOffice::ServeClan(const QByteArray& method, const QString& path, ClanAnswer answer) {
    m_services.Serve(method, path, [this, answer](const Account& sender, const Request& request) {
        ClanEntry* entry = m_hall.Find(request.Number("clan"));
        return entry ? answer(sender.profile, *entry, request) : Refused(404, "CLAN_NOT_FOUND");
    });
}

void ClanOffice::ServeMembers() {
    ServeClan("GET", "clans/{clan}/summary", [](const LoginData&, const ClanEntry& entry, const Request&) {
        return RecordReply(ClanHall::RecordOf(entry));
    });
    ServeClan("GET", "clans/{clan}/members", std::bind_front(&ClanOffice::Members, this));
    ServeClan("POST", "clans/{clan}/members/{member}/responsibility", std::bind_front(&ClanOffice::SetTitle, this));
}

// Pages by position in the sort order instead of by row number. The cursor is "revision.rank.id"
// of the last row sent, and the next page holds the rows that sort after it. With 46 joined
// members the first page has 32 rows and a cursor, the second has 14 and a null cursor. The cursor
// does not record the sort, so a caller must keep asking for the same one.
Response ClanOffice::Members(const LoginData& reader, const ClanEntry& entry, const Request& request) const {
    const bool byRank = request.Value("sort") == "role";
    // A lower userType is a higher rank, so sorting by role starts with the creator. Without that
    // sort the first half is 0 for everyone and the Id decides alone. The Id also makes each key
    // unique, so that a page can end between two members of equal rank.
    const auto place = [byRank](const tblClansMembers& row) { return std::pair(byRank ? row.userType : 0, row.Id); };
    QList<tblClansMembers> rows = entry.Rows(true);
    std::ranges::sort(rows, {}, place);
    if (const QString cursor = request.Value("cursor"); !cursor.isEmpty()) {
        const QStringList parts = cursor.split('.');
        if (parts.size() != 3)
            return Refused(400, "INVALID_MEMBER_CURSOR");
        // A cursor is good for one revision of the clan only. After a change, rows could be
        // skipped or sent twice, so the caller is told to start again from the first page.
        if (parts[0].toLongLong() != entry.revision)
            return Refused(409, "MEMBER_LIST_CHANGED");
        const std::pair last(parts[1].toInt(), parts[2].toInt());
        rows.removeIf([&](const tblClansMembers& row) { return place(row) <= last; });
    }
    const bool hasMore = rows.size() > MembersOnPage;
    rows = rows.mid(0, MembersOnPage);

    // Rank values grow downwards from the creator, hence "at most Leader" for editing titles. The
    // flags only tell the client what to offer; SetTitle, Transfer and Grant check the rank again.
    // A reader without a row in this clan gets a null ViewerMembership.
    const int rank = entry.RankOf(reader.ID);
    const tblClansMembers* own = entry.RowOf(reader.ID);
    Json answer{{"Revision", entry.revision},
                {"HasMore", hasMore},
                {"NextCursor", nullptr},
                {"VipAssignmentEnabled", true},
                {"CanEditResponsibilities", rank <= ClanEntry::Leader},
                {"CanTransferTreasury", rank == ClanEntry::Creator},
                {"CanAssignVip", rank == ClanEntry::Creator},
                {"ViewerMembership", own ? ToJson(*own) : Json()},
                {"Items", ToJson(rows)}};
    if (hasMore) {
        const auto [lastRank, lastId] = place(rows.last());
        answer["NextCursor"] = QString("%1.%2.%3").arg(entry.revision).arg(lastRank).arg(lastId).toStdString();
    }
    return Response::FromJson(answer);
}

Response ClanOffice::SetTitle(const LoginData& sender, ClanEntry& entry, const Request& request) {
    if (entry.RankOf(sender.ID) > ClanEntry::Leader)
        return Refused(403, "CLAN_RESPONSIBILITY_PERMISSION_REQUIRED");
    const auto order = BodyOf<TitleOrder>(request);
    // Surrounding blanks are taken off before the check as well as before storing, so a title of
    // 80 characters with a trailing space is still accepted.
    if (!order || !IsPlainTitle(order->ResponsibilityTitle.trimmed()))
        return Refused(400, "INVALID_RESPONSIBILITY_TITLE");
    // Searches the clan's own list because the row is changed in place. The path's "member" is the
    // Id of the membership row, not a user id, and a row that is still a join request is answered
    // like a missing one.
    QList<tblClansMembers>& rows = entry.clan.ClansMembers;
    const auto row = std::ranges::find(rows, request.Number("member").value_or(0), &tblClansMembers::Id);
    if (row == rows.end() || row->joinedRequested != ClanEntry::Joined)
        return Refused(404, NotAMember);
    row->ResponsibilityTitle = order->ResponsibilityTitle.trimmed();
    m_services.State().Save();
    return RecordReply(*row);
}

void ClanOffice::ServeRecords() {
    const auto serve = [this](const QString& section, auto answer) {
        ServeClan("GET", "clan-achievements/{clan}/" + section,
                  [answer](const LoginData&, const ClanEntry& entry, const Request& request) {
                      return Response::FromJson(answer(entry, request));
                  });
    };
    // Works on its own copy of the rows and adds a display name beside each user id that is set. A
    // row without an actor or a target gets no name for that side. Names are looked up at the time
    // of the request, so they are not stored with the event or move.
    const auto withNames = [this](Json rows) {
        for (Json& row : rows) {
            for (const std::string side : {"Actor", "Target"}) {
                if (const Json& id = row[side + "UserId"]; !id.is_null())
                    row[side + "DisplayName"] = NameOf(id.get<int>()).toStdString();
            }
        }
        return rows;
    };
    serve("stats", [this](const ClanEntry& entry, const Request&) { return Statistics(entry); });
    serve("received",
          [](const ClanEntry& entry, const Request& request) { return ToJson(Newest(entry.claims, request)); });
    serve("events", [withNames](const ClanEntry& entry, const Request& request) {
        return withNames(ToJson(Newest(entry.events, request)));
    });
    serve("treasury/transactions", [withNames](const ClanEntry& entry, const Request& request) {
        return withNames(ToJson(Newest(entry.moves, request)));
    });
    serve("quotas", [](const ClanEntry& entry, const Request& request) {
        // One moment serves both the filter and the reported flag. With two readings of the clock,
        // a quota could be unlocked in between and the two could disagree.
        const QDateTime now = Time::UtcNow();
        const bool availableOnly = request.Value("availableOnly") == "true";
        Json rows = Json::array();
        for (const VipQuota& quota : Newest(entry.quotas, request, [&](const VipQuota& quota) {
                 return !availableOnly || quota.IsAvailable(now);
             })) {
            rows.push_back(ToJson(quota));
            rows.back()["IsAvailable"] = quota.IsAvailable(now);
        }
        return rows;
    });
    serve("vip-assignments", [this](const ClanEntry& entry, const Request& request) {
        Json rows = Json::array();
        // The loop variable is a copy, so a temporary assignment whose vesting time has come is
        // reported as settled while the stored row stays as it is. The state follows from the
        // clock and needs no job to update it: one granted on 1 March vests on 30 April and reads
        // as settled from then on.
        for (VipAssignment assignment : Newest(entry.assignments, request)) {
            if (assignment.State == VipAssignment::Temporary && assignment.VestsAtUtc <= Time::UtcNow())
                assignment.State = VipAssignment::Settled;
            rows.push_back(ToJson(assignment));
            rows.back()["DisplayName"] = NameOf(assignment.UserId).toStdString();
            rows.back()["IsCurrentMember"] = entry.HasMember(assignment.UserId);
        }
        return rows;
    });
    serve("daily", [](const ClanEntry& entry, const Request& request) {
        const QString before = request.Value("beforeDate");
        QList<ClanDay> days = entry.days;
        // ISO dates sort as text in the order of the calendar, so comparing strings is enough. The
        // given date itself is left out, which lets a caller pass the last date it received to get
        // the next page.
        days.removeIf([&](const ClanDay& day) { return !before.isEmpty() && day.BusinessDate >= before; });
        std::ranges::reverse(days);
        return ToJson(days.mid(0, PageSize));
    });
    ServeClan(
        "GET", "clan-achievements/{clan}/members",
        [this](const LoginData&, const ClanEntry& entry, const Request& request) { return Activity(entry, request); });
}

/// Nobody counts a player's days here: a week holds a sixteenth of all that they have played, a month a quarter.
Response ClanOffice::Activity(const ClanEntry& entry, const Request& request) const {
    struct Row {
        int userId;
        qint64 value;
        Json json;
    };
    const int days = request.Number("days").value_or(0);
    // Any other number of days, or none, gives the totals of all time. A player with 1600 games
    // shows 100 for a week and 400 for a month.
    const int share = days == 7 ? 16 : days == 30 ? 4 : 1;
    const int metric = request.Number("metric").value_or(0);
    const QString asked = request.Value("asOfDate");
    // The date is checked and sent back in each row, but it does not change the figures.
    const QDate date = asked.isEmpty() ? Time::UtcNow().date() : QDate::fromString(asked, Qt::ISODate);
    // The metric is used below as an index into an array of five values, so it must be known to
    // lie in 0 to 4 before the loop.
    if (metric < 0 || metric > 4 || !date.isValid())
        return Refused(400, "INVALID_PAGE");

    QList<Row> rows;
    for (const tblClansMembers& member : entry.Rows(true)) {
        const LoginData player = m_backend.PlayerById(member.userID).value_or(Account{}).profile;
        const qint64 played = (player.Win + player.Loose) / share, hosted = player.GodCount / share;
        // Minutes become seconds before the division, to lose less to rounding: 100 minutes over a
        // week give 6000 / 16 = 375 seconds, where dividing first would give 6 * 60 = 360.
        const qint64 playTime = player.PlayTime * 60 / share, hostTime = player.PlayTimeGod * 60 / share;
        // The order is what "metric" means to the caller: 0 is all time spent, 1 games played, 2
        // games hosted, 3 time playing and 4 time hosting.
        const qint64 values[] = {playTime + hostTime, played, hosted, playTime, hostTime};
        rows.append({member.userID, values[metric],
                     Json{{"UserId", member.userID},
                          {"DisplayName", member.DisplayName.toStdString()},
                          {"SortValue", values[metric]},
                          {"AsOfDate", date.toString(Qt::ISODate).toStdString()},
                          {"IsCurrentMember", true},
                          {"PlayCount", played},
                          {"GodCount", hosted},
                          {"PlaySeconds", playTime},
                          {"GodSeconds", hostTime}}});
    }
    // The negated value puts the highest first while user ids still rise among equals. The cursor
    // is built with the same negation: after value 375 and user 12, the next page starts behind
    // the key (-375, 12).
    const auto place = [](const Row& row) { return std::pair(-row.value, row.userId); };
    if (!request.Value("afterUserId").isEmpty()) {
        const std::pair last(-request.Value("afterValue").toLongLong(), request.Number("afterUserId").value_or(0));
        rows.removeIf([&](const Row& row) { return place(row) <= last; });
    }
    std::ranges::sort(rows, {}, place);
    Json page = Json::array();
    for (const Row& row : rows.mid(0, PageSize))
        page.push_back(row.json);
    return Response::FromJson(page);
}

// Goes through all clans, since the people at one table may belong to several. A clan counts the
// game once however many members took part, but its seconds grow for each of them: three members
// in a game of 40 minutes add 3 * 2400 = 7200.
void ClanOffice::CountGame(const GameReport& report) {
    const Results::ResultGame& game = report.board.Game;
    const QString date = game.EndedUtc.date().toString(Qt::ISODate);
    for (ClanEntry& entry : m_hall.All()) {
        const auto isMember = [&](const auto& person) { return entry.HasMember(person.UserId); };
        const auto members =
            std::ranges::count_if(report.players, isMember) + std::ranges::count_if(report.gods, isMember);
        if (members == 0)
            continue;
        // Only the last day is compared, so days hold one entry per date as long as games are
        // reported in the order in which they end. The date is the one on which the game ended,
        // not the one on which it began.
        if (entry.days.isEmpty() || entry.days.last().BusinessDate != date)
            entry.days.append({.BusinessDate = date});
        // Taken after the append, which may move the list's storage and would leave an earlier
        // reference dangling.
        ClanDay& day = entry.days.last();
        day.GameSeconds += members * game.StartedUtc.secsTo(game.EndedUtc);
        ++day.QualifiedGames;
        // The count is raised first and then compared, so the third game of a day earns the point.
        // Later games keep it true, and a day never earns more than one.
        day.ActivityPointAwarded = ++day.GameCount >= GamesForPoint;
        ++entry.clan.gameCount;
    }
}

// Derives every figure from the entry's rows at the time of the call. The catalogue and Claim read
// GameSeconds from this answer, so that key and its type are relied on inside this class too.
Json ClanOffice::Statistics(const ClanEntry& entry) const {
    const QDateTime now = Time::UtcNow();
    const qint64 members = entry.Rows(true).size();
    const auto count = [](const auto& rows, auto matches) { return qint64(std::ranges::count_if(rows, matches)); };
    const auto isEarned = [](const VipQuota& quota) { return quota.SourceType == "Achievement"; };
    const qint64 activeDays = count(entry.days, [](const ClanDay& day) { return day.GameCount > 0; });
    qint64 games = 0, seconds = 0;
    for (const ClanDay& day : entry.days) {
        games += day.GameCount;
        seconds += day.GameSeconds;
    }
    const qint64 points = count(entry.days, &ClanDay::ActivityPointAwarded);
    constexpr int tenure = 30;
    constexpr int pointsForQuota = 30;
    // The wins by side and the active members are made up from the totals, as no such records are
    // kept here. The last side takes the remainder so that the three add up: 10 games give 5, 3
    // and 2. Averages are null when there is nothing to divide by. The next tenure day lies
    // strictly ahead: 29 active days give 30, and 30 give 60.
    return {{"ClanId", entry.clan.id},
            {"TreasuryDiamonds", entry.diamonds},
            {"AchievementQuotaTotal", count(entry.quotas, isEarned)},
            {"AchievementQuotaRemaining",
             count(entry.quotas,
                   [&](const VipQuota& quota) { return isEarned(quota) && quota.State == VipQuota::Unused; })},
            {"AvailableQuotaCount", count(entry.quotas, [&](const VipQuota& quota) { return quota.IsAvailable(now); })},
            {"LockedQuotaCount",
             count(entry.quotas,
                   [&](const VipQuota& quota) { return quota.State == VipQuota::Unused && !quota.IsAvailable(now); })},
            {"GameCount", games},
            {"GameSeconds", seconds},
            {"ActiveDays", activeDays},
            {"CurrentMemberCount", members},
            {"ActiveMembers7Days", games ? members / 2 : 0},
            {"ActiveMembers30Days", games ? members : 0},
            {"CityWins", games / 2},
            {"DerazWins", games / 3},
            {"IndependentWins", games - games / 2 - games / 3},
            {"DailyActivityPoints", points},
            {"PointsTowardNextDailyQuota", points % pointsForQuota},
            {"GamesPerActiveDay", activeDays ? Json(double(games) / double(activeDays)) : Json()},
            {"AverageGameMinutes", games ? Json(double(seconds) / 60 / double(games)) : Json()},
            {"NextTenureActiveDay", (activeDays / tenure + 1) * tenure},
            {"ServerNowUtc", ToJson(now)}};
}

void ClanOffice::ServeAchievements() {
    ServeClan("GET", "clan-achievements/{clan}/catalog",
              [this](const LoginData&, const ClanEntry& entry, const Request&) {
                  // Whole minutes, rounded down in the same way as in Claim, so that CanClaim and
                  // the later refusal agree on the threshold. CanClaim says nothing about the
                  // viewer's rank; Claim lets the creator alone through.
                  const qint64 minutes = Statistics(entry)["GameSeconds"].get<qint64>() / 60;
                  Json rows = Json::array();
                  for (const ClanAchievement& achievement : ClanCatalogue()) {
                      const auto claim = std::ranges::find(entry.claims, achievement.Id, &ClanClaim::AchievementId);
                      const bool isClaimed = claim != entry.claims.end();
                      Json& row = rows.emplace_back(ToJson(achievement));
                      row["Progress"] = minutes;
                      row["CanClaim"] = !isClaimed && minutes >= achievement.RequiredValue;
                      row["ClaimId"] = isClaimed ? Json(claim->Id) : Json();
                      row["ClaimedAtUtc"] = isClaimed ? ToJson(claim->ClaimedAtUtc) : Json();
                  }
                  return Response::FromJson(rows);
              });
    ServeClan("POST", "clan-achievements/{clan}/claim", std::bind_front(&ClanOffice::Claim, this));
}

/// Claiming again pays nothing, and answers with the first receipt.
Response ClanOffice::Claim(const LoginData& sender, ClanEntry& entry, const Request& request) {
    if (entry.RankOf(sender.ID) != ClanEntry::Creator)
        return Refused(403, CreatorRequired);
    // A body that cannot be read counts as achievement 0 and goes through the same searches as any
    // other id.
    const int id = BodyOf<ClaimOrder>(request).value_or(ClaimOrder{}).AchievementId;
    const auto earlier = std::ranges::find(entry.claims, id, &ClanClaim::AchievementId);
    // Comes before the threshold check, so a repeated claim is answered without looking at the
    // minutes again. The rank check above still applies to it.
    if (earlier != entry.claims.end())
        return RecordReply(*earlier);
    const auto wanted = std::ranges::find(ClanCatalogue(), id, &ClanAchievement::Id);
    if (wanted == ClanCatalogue().end())
        return Refused(404, "ACHIEVEMENT_NOT_FOUND");
    if (Statistics(entry)["GameSeconds"].get<qint64>() / 60 < wanted->RequiredValue)
        return Refused(409, "ACHIEVEMENT_THRESHOLD_NOT_REACHED");

    // All checks are done by now and nothing below returns early, so rewards, claim and event are
    // added together before the one Save.
    const ClanClaim claim = wanted->ClaimBy(entry.clan.id, m_hall.NextId(), Time::UtcNow());
    for (const ClanReward& reward : claim.Rewards) {
        if (reward.RewardType == ClanReward::Diamonds) {
            // Balance and move change together, because the list of moves has to explain the
            // balance.
            entry.diamonds += reward.Amount;
            entry.moves.append({.Id = m_hall.NextId(),
                                .ClanId = entry.clan.id,
                                .SourceType = "AchievementClaimed",
                                .ActorUserId = sender.ID,
                                .Amount = reward.Amount,
                                .CreatedAtUtc = claim.ClaimedAtUtc});
        }
        // Each unit becomes a quota row with its own id, since Grant lends them one at a time: a
        // reward of 3 quotas appends three rows.
        for (int unit = 0; reward.RewardType == ClanReward::Quotas && unit < reward.Amount; ++unit)
            entry.quotas.append({.Id = m_hall.NextId(), .SourceType = "Achievement"});
    }
    entry.claims.append(claim);
    m_hall.Note(entry, {.EventType = "AchievementClaimed", .ActorUserId = sender.ID, .AchievementTitle = claim.Title});
    m_services.State().Save();
    return RecordReply(claim);
}

void ClanOffice::ServeEconomy() {
    ServeClan("GET", "clan-achievements/{clan}/vip-eligibility/{user}",
              [this](const LoginData&, const ClanEntry& entry, const Request& request) {
                  const int userId = request.Number("user").value_or(0);
                  // Grant asks the same function, so a player shown as eligible here is refused
                  // there only for the quota, the creator's rights or something that has changed
                  // since.
                  const char* obstacle = Obstacle(entry, userId);
                  return Response::FromJson({{"UserId", userId},
                                             {"Eligible", !obstacle},
                                             {"Reason", obstacle ? Json(obstacle) : Json()},
                                             {"RequiredActivityMinutes", MinutesForVip},
                                             {"CurrentActivityMinutes", MinutesOf(userId)}});
              });
    // Pairs an operation with a way to fetch its receipt later, for a client that lost the reply.
    // A receipt is shown to the person who gave the order; for anyone else the answer is the same
    // as for an unknown id.
    const auto serve = [this](const QString& path, AccountHandler perform,
                              Json (ClanOffice::*receiptOf)(const QUuid&) const) {
        m_services.Serve("POST", path, perform);
        m_services.Serve("GET", path + "/{operation}",
                         [this, receiptOf](const Account& sender, const Request& request) {
                             const Json receipt = (this->*receiptOf)(QUuid::fromString(request.Value("operation")));
                             return !receipt.is_null() && receipt["ActorUserId"] == sender.profile.ID
                                        ? Response::FromJson(receipt)
                                        : Refused(404, "OPERATION_NOT_FOUND");
                         });
    };
    serve("clan-achievements/treasury/transfers", std::bind_front(&ClanOffice::Transfer, this),
          &ClanOffice::TransferOf);
    serve("clan-achievements/vip-assignments", std::bind_front(&ClanOffice::Grant, this), &ClanOffice::GrantOf);
}

// Moves diamonds from the treasury to a member, once per operation id. Repeated comes before the
// checks of rights and balance: a retry after the treasury has been emptied must still get its
// receipt, not a refusal. The amount is compared as a negative number because that is how the move
// stores a payment.
Response ClanOffice::Transfer(const Account& sender, const Request& request) {
    const auto order = BodyOf<TransferOrder>(request);
    if (!order || order->OperationId.isNull() || order->Amount < 1 || !std::in_range<int>(order->Amount))
        return Refused(400, "INVALID_OPERATION");
    const int actor = sender.profile.ID;
    if (const auto answer = Repeated(order->OperationId, {{"ActorUserId", actor},
                                                          {"ClanId", order->ClanId},
                                                          {"TargetUserId", order->TargetUserId},
                                                          {"Amount", -order->Amount}}))
        return *answer;

    ClanEntry* entry = m_hall.Find(order->ClanId);
    // A clan that does not exist gets the same refusal as one that the sender did not create.
    if (!entry || entry->RankOf(actor) != ClanEntry::Creator)
        return Refused(403, CreatorRequired);
    if (!entry->HasMember(order->TargetUserId))
        return Refused(409, NotAMember);
    if (entry->diamonds < order->Amount)
        return Refused(409, "INSUFFICIENT_TREASURY_BALANCE");
    // The made-up members have no account to pay into.
    if (Account* target = m_services.Accounts().ById(order->TargetUserId)) {
        // Gem is widened to 64 bits by the addition, so the sum itself cannot overflow: 2147483600
        // + 100 is found to exceed 2147483647 and is refused. This is the last check, and nothing
        // has been changed before it.
        if (!std::in_range<int>(target->profile.Gem + order->Amount))
            return Refused(409, "DIAMOND_BALANCE_LIMIT");
        target->profile.Gem += int(order->Amount);
        ++target->profile.SyncVersion;
    }
    // Also runs for a made-up member, so the treasury shrinks and a receipt is written in either
    // case.
    entry->diamonds -= order->Amount;
    const TreasuryMove move{.Id = m_hall.NextId(),
                            .ClanId = order->ClanId,
                            .SourceType = "MemberTransfer",
                            .ActorUserId = actor,
                            .TargetUserId = order->TargetUserId,
                            .Amount = -order->Amount,
                            .CreatedAtUtc = Time::UtcNow(),
                            .OperationId = order->OperationId};
    entry->moves.append(move);
    // The event carries the amount as a positive number, unlike the move, where the sign shows
    // that diamonds left the treasury.
    m_hall.Note(*entry, {.EventType = move.SourceType,
                         .ActorUserId = actor,
                         .TargetUserId = order->TargetUserId,
                         .Amount = order->Amount});
    m_services.State().Save();
    return RecordReply(move);
}

// Lends one quota to a member and makes the account special. The order of steps is that of
// Transfer: a seen operation id is answered first, then come the rights, the member, the quota,
// and only after all of them the changes.
Response ClanOffice::Grant(const Account& sender, const Request& request) {
    const auto order = BodyOf<GrantOrder>(request);
    if (!order || order->OperationId.isNull())
        return Refused(400, "INVALID_OPERATION");
    const int actor = sender.profile.ID;
    if (const auto answer = Repeated(order->OperationId, {{"ActorUserId", actor},
                                                          {"ClanId", order->ClanId},
                                                          {"UserId", order->UserId},
                                                          {"QuotaUnitId", order->QuotaId}}))
        return *answer;

    ClanEntry* entry = m_hall.Find(order->ClanId);
    if (!entry || entry->RankOf(actor) != ClanEntry::Creator)
        return Refused(403, CreatorRequired);
    if (const char* obstacle = Obstacle(*entry, order->UserId))
        return Refused(409, obstacle);
    const QDateTime now = Time::UtcNow();
    const auto quota = std::ranges::find(entry->quotas, order->QuotaId, &VipQuota::Id);
    if (quota == entry->quotas.end() || !quota->IsAvailable(now))
        return Refused(409, "QUOTA_UNAVAILABLE");
    if (Account* target = m_services.Accounts().ById(order->UserId)) {
        target->profile.AccType = AccessType::Special;
        ++target->profile.SyncVersion;
    }
    // Taking the quota out of the unused state is what keeps it from being counted as remaining or
    // locked in Statistics.
    quota->State = VipQuota::Lent;
    const VipAssignment assignment{.Id = m_hall.NextId(),
                                   .ClanId = order->ClanId,
                                   .UserId = order->UserId,
                                   .QuotaUnitId = order->QuotaId,
                                   .SourceType = quota->SourceType,
                                   .GrantedAtUtc = now,
                                   .VestsAtUtc = now.addDays(DaysToVest),
                                   .ActorUserId = actor,
                                   .OperationId = order->OperationId};
    entry->assignments.append(assignment);
    m_hall.Note(*entry, {.EventType = "VipAssigned", .ActorUserId = actor, .TargetUserId = order->UserId});
    m_services.State().Save();
    return RecordReply(assignment);
}

// The first reason that applies wins, so an outsider is never told about minutes. The results are
// string literals and stay valid for the caller.
const char* ClanOffice::Obstacle(const ClanEntry& entry, int userId) const {
    const std::optional<Account> player = m_backend.PlayerById(userId);
    if (!player || !entry.HasMember(userId))
        return NotAMember;
    // Looks at the assignments as well as the account type, because a made-up member has no
    // account for Grant to change; the assignment is then the only trace. One that was taken back
    // no longer counts, while a settled one still does.
    const bool isSpecial = std::ranges::any_of(entry.assignments, [userId](const VipAssignment& assignment) {
        return assignment.UserId == userId && assignment.State != VipAssignment::TakenBack;
    });
    if (isSpecial || player->profile.AccType != AccessType::Ordinary)
        return "ORDINARY_ACCOUNT_REQUIRED";
    return MinutesOf(userId) < MinutesForVip ? "MINUTES_REQUIRED" : nullptr;
}

qint64 ClanOffice::MinutesOf(int userId) const {
    const LoginData player = m_backend.PlayerById(userId).value_or(Account{}).profile;
    return player.PlayTime + player.PlayTimeGod;
}

QString ClanOffice::NameOf(int userId) const {
    return m_backend.PlayerById(userId).value_or(Account{}).profile.DisplayName;
}

Json ClanOffice::TransferOf(const QUuid& operation) const {
    return ReceiptIn(m_hall.All(), &ClanEntry::moves, operation);
}

Json ClanOffice::GrantOf(const QUuid& operation) const {
    return ReceiptIn(m_hall.All(), &ClanEntry::assignments, operation);
}

// Transfers and grants share one space of ids, so both lists are searched. The order's values are
// laid over a copy of the receipt: if nothing changes, it is the same order and gets its receipt.
// A retry of 50 compares -50 with -50 and passes; 60 under the same id is a conflict. A key that
// the receipt lacks is added by the update, so reusing a transfer's id for a grant is a conflict
// too.
std::optional<Response> ClanOffice::Repeated(const QUuid& operation, const Json& values) const {
    const Json transfer = TransferOf(operation);
    const Json receipt = transfer.is_null() ? GrantOf(operation) : transfer;
    if (receipt.is_null())
        return std::nullopt;
    Json same = receipt;
    same.update(values);
    return same == receipt ? Response::FromJson(receipt) : Refused(409, "OPERATION_ID_CONFLICT");
}

} // namespace Dravelin::Local
