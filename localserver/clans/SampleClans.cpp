/*
 * Builds the clans that a fresh hall starts with: one fully furnished clan around the founder,
 * then a smaller one for each sample name. Maker fills an entry part by part and draws ids for all
 * rows from one shared counter, so they rise in the order of creation. The clan's own fields must
 * be set first, because the parts copy its id and add to its game count. The data is deterministic
 * apart from dates, which are counted back from now.
 */
#include "localserver/clans/SampleClans.h"

#include "core/Time.h"
#include "localserver/backend/SampleData.h"
#include "localserver/clans/ClanCatalogue.h"
#include "localserver/clans/ClanHall.h"

namespace Dravelin::Local {
namespace {

// Rivals are numbered from 0 and this is added to get a user id. The asking ones follow the joined
// ones, so the first clan uses up numbers 0 to 70.
constexpr int FirstRivalId = 900'000;
constexpr int RivalsInClan = 45;
constexpr int RivalsAsking = 26;
constexpr int FirstFreeId = 1000;
// Above the 30 rows that ClanOffice puts on a page, so its record lists have a second page, here
// of ten rows.
constexpr int MoreThanAPage = 40;
constexpr int SecondsOfGame = 40 * 60;

const char* const Sayings[] = {
    "امشب ساعت نه میز کلن برپاست.",
    "من هستم!",
    "یک گرداننده کم داریم.",
    "من می‌گردانم.",
    "بازی دیشب عالی بود 👏",
    "به عضوهای تازه خوش‌آمد بگویید.",
    "خوش آمدید!",
    "فردا دو میز داریم، زود بیایید.",
};

// A negative number gives a moment in the future, which FillQuotas uses for locked quotas.
QDateTime DaysAgo(int days) {
    return Time::UtcNow().addDays(-days);
}

LoginData Rival(int number) {
    return SampleData::Rival(FirstRivalId + number).value_or(Account{}).profile;
}

/// Makes up the clans one after the other.
class Maker {
public:
    // Keeps a reference, not a copy: the caller's counter moves with every row, and ends at the
    // last id used.
    explicit Maker(int& lastId) : m_lastId(lastId) {}

    void AddMember(ClanEntry& entry, const LoginData& player, int rank, bool joined = true) {
        // Reads the size before the row is added, so the founder dates from 100 days ago and each
        // later row is a day younger. With 72 rows the last one is 29 days old.
        const QDateTime since = DaysAgo(100 - int(entry.clan.ClansMembers.size()));
        // Put in front, so the youngest row comes first and the founder ends up last. A row that
        // only asks to join gets no join date and no hosted rooms.
        entry.clan.ClansMembers.prepend({.Id = ++m_lastId,
                                         .clanID = entry.clan.id,
                                         .userID = player.ID,
                                         .userType = rank,
                                         .joinedRequested = joined ? ClanEntry::Joined : 0,
                                         .CanCreateRoom = rank <= ClanEntry::Leader,
                                         .roomCreated = joined ? player.GodCount : 0,
                                         .DisplayName = player.DisplayName,
                                         .username = player.Username,
                                         .avatar = QString::number(player.Avatar),
                                         .requestDate = since,
                                         .joinDate = joined ? std::optional(since) : std::nullopt});
    }

    void FillMembers(ClanEntry& entry, const LoginData& founder) {
        AddMember(entry, founder, ClanEntry::Creator);
        // Gives one leader, two co-leaders, four special members, eight seniors and thirty
        // ordinary ones. With the founder that makes 46, more than the 32 that ClanOffice puts on
        // a page of members.
        for (int number = 0; number < RivalsInClan; ++number)
            AddMember(entry, Rival(number),
                      number == 0   ? ClanEntry::Leader
                      : number < 3  ? ClanEntry::CoLeader
                      : number < 7  ? ClanEntry::Special
                      : number < 15 ? ClanEntry::Senior
                                    : ClanEntry::Ordinary);
        // With rows added in front, index 0 is rival 44 and index 44 is rival 0, the leader. This
        // has to happen before the asking rows are added, as they would shift every index by 26.
        entry.clan.ClansMembers[RivalsInClan - 1].ResponsibilityTitle = "مسئول میزهای شبانه";
        for (int number = 0; number < RivalsAsking; ++number)
            AddMember(entry, Rival(RivalsInClan + number), ClanEntry::Ordinary, false);
    }

    void FillBoard(ClanEntry& entry) {
        for (int number = 0; number < MoreThanAPage; ++number) {
            // Steps of five through 45 rivals give nine writers in turn: 0, 5, 10 and so on up to
            // 40, then 0 again.
            const LoginData writer = Rival(number * 5 % RivalsInClan);
            // Messages are a quarter of an hour apart from this time yesterday. The last is 39 *
            // 900 seconds later, under ten hours, so none lies in the future.
            entry.messages.prepend({.Id = ++m_lastId,
                                    .ClanID = entry.clan.id,
                                    .UserID = writer.ID,
                                    .MessageDate = DaysAgo(1).addSecs(number * 900),
                                    .Message = Sayings[number % std::size(Sayings)],
                                    .DisplayName = writer.DisplayName,
                                    .Avatar = QString::number(writer.Avatar)});
        }
        for (int number = 0; number < MoreThanAPage; ++number)
            entry.clan.ClansAchivements.prepend(
                {++m_lastId, entry.clan.id, QString("قهرمان هفتهٔ %1").arg(number + 1), QString::number(number % 8)});
    }

    void FillTreasury(ClanEntry& entry, int founderId) {
        // Every fourth move pays out 50 and the others bring in 100 plus their number: 100 + 101 +
        // 102 - 50 = 253 after the first four. The whole loop adds 3070, and the balance never
        // falls below zero on the way.
        for (int number = 0; number < MoreThanAPage; ++number) {
            const int member = FirstRivalId + number;
            const bool isPaid = number % 4 == 3;
            const TreasuryMove move{.Id = ++m_lastId,
                                    .ClanId = entry.clan.id,
                                    .SourceType = isPaid ? "MemberTransfer" : "MemberDeposit",
                                    .ActorUserId = isPaid ? founderId : member,
                                    .TargetUserId = isPaid ? std::optional(member) : std::nullopt,
                                    .Amount = isPaid ? -50 : 100 + number,
                                    .CreatedAtUtc = DaysAgo(MoreThanAPage - number)};
            entry.diamonds += move.Amount;
            // Appended oldest first, from 40 days ago to yesterday, because ClanOffice reads moves
            // and events from the back.
            entry.moves.append(move);
            entry.events.append({.Id = ++m_lastId,
                                 .EventType = move.SourceType,
                                 .ActorUserId = move.ActorUserId,
                                 .TargetUserId = move.TargetUserId,
                                 .Amount = std::abs(move.Amount),
                                 .CreatedAtUtc = move.CreatedAtUtc});
        }
    }

    /// As many quotas are free as have been given, and a few are still locked.
    void FillQuotas(ClanEntry& entry, int founderId) {
        const char* const sources[] = {"DailyActivity", "ActiveDays", "Achievement"};
        for (int number = 0; number < MoreThanAPage; ++number) {
            // The second half goes to rivals 65 to 84, who are not among the 45 that joined, so
            // both kinds of recipient appear in the list.
            const bool isFormerMember = number >= MoreThanAPage / 2;
            // Numbers 8, 17, 26 and 35. Quota and assignment must agree on this, so one flag sets
            // both states.
            const bool isTakenBack = number % 9 == 8;
            const QString source = sources[number % std::size(sources)];
            entry.quotas.append(
                {.Id = ++m_lastId, .State = isTakenBack ? VipQuota::Removed : VipQuota::Used, .SourceType = source});
            // Follows the quota at once, since it takes the id of the last one in the list.
            entry.assignments.append({.Id = ++m_lastId,
                                      .ClanId = entry.clan.id,
                                      .UserId = FirstRivalId + number + (isFormerMember ? RivalsInClan : 0),
                                      .QuotaUnitId = entry.quotas.last().Id,
                                      .SourceType = source,
                                      .State = isTakenBack ? VipAssignment::TakenBack : VipAssignment::Settled,
                                      .GrantedAtUtc = DaysAgo(90 - number),
                                      .ActorUserId = founderId});
        }
        for (int number = 0; number < MoreThanAPage; ++number) {
            // Numbers 9, 19, 29 and 39 stay locked for that many days from now. The other 36 carry
            // no date to wait for.
            const bool isLocked = number % 10 == 9;
            entry.quotas.append({.Id = ++m_lastId,
                                 .ReturnCount = number % 13 == 0,
                                 .SourceType = sources[number % std::size(sources)],
                                 .AvailableAfterUtc = isLocked ? std::optional(DaysAgo(-number)) : std::nullopt});
        }
    }

    void FillDays(ClanEntry& entry) {
        // Runs from the oldest day to yesterday, as CountGame expects the latest day at the end;
        // today's first game then opens a new entry.
        for (int ago = MoreThanAPage; ago > 0; --ago) {
            // The remainder binds before the addition, so the result is 1 to 5. Each run of five
            // days holds 15 games, which makes 120 in all. More than two games earn the point, the
            // same limit as in CountGame.
            const int games = 1 + ago * 7 % 5;
            entry.days.append({.BusinessDate = DaysAgo(ago).date().toString(Qt::ISODate),
                               .GameCount = games,
                               .GameSeconds = games * SecondsOfGame,
                               .QualifiedGames = games - ago % 2,
                               .ActivityPointAwarded = games > 2});
            entry.clan.gameCount += games;
        }
    }

    /// All stages of earlier seasons, and the first few of this one.
    void FillClaims(ClanEntry& entry) {
        constexpr int seasons = 3;
        constexpr int claimedNow = 4;
        // Earlier seasons come first to keep ids and dates rising together. The loop works on
        // copies, so shifting an id by 100 per season leaves the catalogue alone and tells an old
        // claim from this season's. A row with Stage 1 is dated 309 days ago in season 3 and 39 in
        // the present one. The rewards are not added to the treasury here.
        for (int season = seasons; season >= 0; --season) {
            for (ClanAchievement achievement : ClanCatalogue().first(season ? ClanCatalogue().size() : claimedNow)) {
                const int ago = season * 90 + 40 - achievement.Stage;
                achievement.Id += season * 100;
                entry.claims.append(achievement.ClaimBy(entry.clan.id, ++m_lastId, DaysAgo(ago)));
            }
        }
    }

private:
    int& m_lastId;
};

// The number only varies the look and the figures: clan 0 has 3000 points and clan 2 has 2100,
// while join mode, colour and pictures repeat in cycles.
Clan Named(int id, const QString& name, int number) {
    const char* const colors[] = {R"({"r":0.36,"g":0.84,"b":0.69,"a":1})", R"({"r":1,"g":0.48,"b":0.48,"a":1})",
                                  R"({"r":0.72,"g":0.61,"b":1,"a":1})"};
    return {.id = id,
            .name = name,
            .createDate = DaysAgo(100),
            .state = 1,
            .activeJoinRequest = number % 3,
            .slogan = "شب که می‌شود، ما بیداریم و کنار هم.",
            .adminMessage = "هر شب ساعت نه دور یک میز جمع می‌شویم.",
            .gameCount = 55 * number,
            .score = 3000 - 450 * number,
            .bg = QString::number(number % 6 + 1),
            .avatar = QString::number(number % 6 + 1),
            .rules = "با احترام بازی کنید و میز را نیمه‌کاره رها نکنید.",
            .color = colors[number % std::size(colors)],
            .Code = id,
            .totalCount = 60};
}

} // namespace

QList<ClanEntry> SampleClans(const LoginData& founder, int& lastId) {
    // Ids up to 1000 are left unused, unless the counter already stands higher; the first row then
    // gets the next number after it.
    lastId = std::max(lastId, FirstFreeId);
    Maker maker(lastId);
    QList<ClanEntry> clans;

    ClanEntry own;
    own.clan = Named(ClanHall::ReadyClanId, "کمانداران شب", 2);
    // Cleared because FillDays adds its 120 games to it, so that the clan's count matches its
    // days.
    own.clan.gameCount = 0;
    maker.FillMembers(own, founder);
    maker.FillBoard(own);
    maker.FillTreasury(own, founder.ID);
    maker.FillQuotas(own, founder.ID);
    maker.FillDays(own);
    maker.FillClaims(own);
    clans.append(own);

    // Continues behind the rivals of the first clan and is never reset, so no rival belongs to two
    // clans.
    int rival = RivalsInClan + RivalsAsking;
    for (int number = 0; const QString& name : SampleData::ClanNames()) {
        ClanEntry entry;
        entry.clan = Named(SampleData::FirstClanId + number, name, number);
        if (entry.clan.activeJoinRequest == ClanEntry::ByRequest)
            entry.clan.joinFilters = R"({"GameCount":20,"PlayTime":600,"NazerTime":-1})";
        // Gives one member to each rank above Special, beginning with the creator. These clans get
        // no board, treasury or days.
        for (int rank = ClanEntry::Creator; rank < ClanEntry::Special; ++rank)
            maker.AddMember(entry, Rival(rival++), rank);
        clans.append(entry);
        ++number;
    }
    return clans;
}

} // namespace Dravelin::Local
