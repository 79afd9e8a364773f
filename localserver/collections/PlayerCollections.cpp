/*
 * Answers two lists about any player: the achievements received and the prize cards awarded. Both
 * handlers first gather all the rows of that player and then let `PageBefore` cut out the page
 * that the client asks for through `lastId`. The made-up awards are not stored but worked out from
 * the ids, so repeated requests find the same rows and the pages fit together.
 */
#include "localserver/collections/PlayerCollections.h"

#include "localserver/achievements/AchievementService.h"
#include "localserver/backend/SampleData.h"
#include "localserver/competitions/PrizeCards.h"
#include "localserver/competitions/PrizeGiving.h"

namespace Dravelin::Local {

namespace {

constexpr int PageSize = 20;

// The days lie nine apart, so a higher id also means a later day: 1 gives 2025-03-30 and 2 gives
// 2025-04-08.
QString SampleDay(int day) {
    return QDateTime(QDate(2025, 3, 21).addDays(9 * day), QTime(20, 15), Qt::UTC).toString(Qt::ISODate);
}

/// The rows before the one that the client has last, newest first; -1, or none, asks for the first page.
Json PageBefore(std::vector<Json> rows, const char* id, const Request& request) {
    const int before = request.Number("lastId").value_or(-1);
    // The id that the client sends is the lowest it has, so that row goes too. With ids 1 to 24
    // the first page is 24 to 5, and `lastId` 5 leaves 4 to 1.
    if (before >= 1)
        std::erase_if(rows, [&](const Json& row) { return row[id] >= before; });
    std::ranges::sort(rows, std::greater(), [&](const Json& row) { return row[id].get<int>(); });
    rows.resize(std::min<size_t>(rows.size(), PageSize));
    return rows;
}

// An owner id of zero or more gives 22 to 26 awards, so there is a second page to ask for. For
// owner 3 and id 1 the rank is 1 + 8 % 9 = 9, and 500 / 9 gives 55 diamonds.
std::vector<Json> MadeUpAwards(int owner) {
    static const QStringList titles{"جام شب یلدا", "لیگ کافه نادری", "دورهمی جمعه", "جام نقاب طلایی"};
    std::vector<Json> awards;
    for (int id = 1; id <= 22 + owner % 5; ++id) {
        const int rank = 1 + (id * 5 + owner) % 9;
        const PrizeCards::Card& card = PrizeCards::All()[(id * 7 + owner) % PrizeCards::All().size()];
        awards.push_back({{"awardId", id},
                          {"recipientUserId", owner},
                          {"grantState", "Granted"},
                          {"cardId", card.cardId},
                          {"imageCode", card.imageCode},
                          {"title", titles[id % titles.size()]},
                          {"rank", rank},
                          {"diamonds", 500 / rank},
                          {"grantedAtUtc", SampleDay(id)}});
    }
    return awards;
}

} // namespace

PlayerCollections::PlayerCollections(Services& services)
    : m_accounts(services.Accounts()), m_achievements(services.Get<AchievementService>()),
      m_competitions(services.Get<PrizeGiving>()) {
    // The handlers keep a bare `this`, so this object has to live as long as requests can reach
    // them.
    services.Serve("GET", "achievements/users/{id}/received", std::bind_front(&PlayerCollections::ListReceived, this));
    services.Serve("GET", "public-competitions/users/{id}/awards",
                   std::bind_front(&PlayerCollections::ListAwards, this));
}

Response PlayerCollections::ListAwards(const Request& request) const {
    const int owner = request.Number("id").value_or(0);
    std::vector<Json> awards = MadeUpAwards(owner);
    std::ranges::copy(m_competitions.CardsOf(owner), std::back_inserter(awards));
    const Json items = PageBefore(std::move(awards), "awardId", request);
    // A full page is taken as the sign that more may follow; its last row has the lowest id, which
    // the client sends back as `lastId`.
    Json data{{"items", items}, {"hasMore", items.size() == PageSize}};
    if (items.size() == PageSize)
        data["nextLastId"] = items.back()["awardId"];
    return Response::FromJson({{"success", true}, {"data", data}});
}

Response PlayerCollections::ListReceived(const Request& request) const {
    const int owner = request.Number("id").value_or(0);
    const Account* account = m_accounts.ById(owner);
    // Held by value for the whole method, because the loop below reads the achievements of either
    // the account or this rival.
    const std::optional<Account> rival = account ? std::nullopt : SampleData::Rival(owner);
    if (!account && !rival)
        return Response::Status(404);

    std::vector<Json> received;
    for (const PersonalAchievement& achievement : m_achievements.Of(account ? *account : *rival)) {
        // A made-up player has claimed whatever was reached.
        const bool isReceived = account ? achievement.Claimed() : achievement.CanClaim;
        if (!isReceived || ToJson(achievement.Series) != request.Value("series").toStdString())
            continue;
        // This id is what the paging sorts and cuts by. An achievement without a claim id goes by
        // its own, which also picks its day when no claim time is known.
        const int id = int(achievement.ClaimId.value_or(achievement.Id));
        received.push_back(
            {{"id", id},
             {"AchievementId", achievement.Id},
             {"Series", ToJson(achievement.Series)},
             {"Code", achievement.Code},
             {"Title", achievement.Title},
             {"ImageCode", achievement.ImageCode},
             {"Stage", achievement.Stage},
             {"ClaimedAtUtc", achievement.ClaimedAt ? ToJson(*achievement.ClaimedAt) : Json(SampleDay(id))},
             {"Rewards", ToJson(achievement.Rewards)}});
    }
    return Response::FromJson(PageBefore(std::move(received), "id", request));
}

} // namespace Dravelin::Local
