#include "localserver/ranking/RankingService.h"

#include "core/Time.h"
#include "localserver/backend/SampleData.h"

namespace Dravelin::Local {

namespace {

constexpr int PageSize = 20;

struct Competition {
    int id;
    const char* title;
};
constexpr std::array Running{Competition{RankingService::OpenEvent, RankingService::TitleOfOpenEvent},
                             Competition{41, "جام شب یلدا"}};
/// Numbered from 1; the last one ended last.
constexpr int FinishedCount = 27;
constexpr int WinnerCount = 45;
constexpr int PrizeCount = 10;

struct Period {
    int type;
    const char* key;
    const char* title;
};
constexpr std::array Periods{Period{0, "TOTAL", "مجموع رویداد"}, Period{1, "DAY", "روزانه"}, Period{2, "WEEK", "هفتگی"},
                             Period{3, "MONTH", "ماهانه"}};

qint64 GamesOf(const LoginData& player) {
    return player.Win + player.Loose;
}

/// Each row also has what `mark` holds.
Json RankedRows(const auto& rows, int rank, const Json& mark) {
    Json page = Json::array();
    for (const auto& row : rows) {
        page.push_back({{"displayName", row.name},
                        {"userId", row.id},
                        {"avatar", row.avatar},
                        {"totalScore", row.score},
                        {"gamesCount", row.games},
                        {"rank", ++rank}});
        page.back().update(mark);
    }
    return page;
}

/// The rows after the place of the last one that the client has.
Response RankedPage(const auto& rows, const Request& request, const Json& mark = Json::object()) {
    const int first = std::max(request.Number("lastRank").value_or(-1), 0);
    return Response::FromJson(RankedRows(rows.mid(first, PageSize), first, mark));
}

void SortByScore(auto& rows) {
    std::ranges::sort(rows, {}, [](const auto& row) { return std::pair(-row.score, row.id); });
}

Response ListRunning() {
    Json items = Json::array({{{"isAllTime", true}}});
    for (const Competition& competition : Running) {
        Json periods = Json::array();
        for (const Period& period : Periods)
            periods.push_back({{"periodType", period.type}, {"periodKey", period.key}, {"title", period.title}});
        items.push_back({{"isAllTime", false},
                         {"competitionId", competition.id},
                         {"title", competition.title},
                         {"status", 2},
                         {"leaderboards", periods}});
    }
    return Response::FromJson({{"items", items}});
}

Response ListFinished(const Request& request) {
    const int lastId = request.Number("lastId").value_or(-1);
    Json rows = Json::array();
    for (int id = lastId < 1 ? FinishedCount : lastId - 1; id >= 1 && rows.size() < PageSize; --id)
        rows.push_back({{"id", id}, {"title", QString("جام هفتهٔ %1").arg(id)}, {"status", 3}});
    return Response::FromJson(rows);
}

Response Expired() {
    return Response::FromJson({{"success", false}, {"code", "SnapshotExpired"}}, 410);
}

} // namespace

RankingService::RankingService(Services& services) : m_accounts(services.Accounts()) {
    services.Serve("GET", "competitive/alltime/more", std::bind_front(&RankingService::ListPlayers, this));
    services.Serve("GET", "services/GetGodLeaderboard", std::bind_front(&RankingService::ListHosts, this));
    services.Serve("GET", "competitive/{id}/leaderboard/more", std::bind_front(&RankingService::ListOfficial, this));
    services.Serve("GET", "competitive/{id}/winners", std::bind_front(&RankingService::ListWinners, this));
    services.Serve("GET", "competitive/leaderboards", [](const Request&) { return ListRunning(); });
    services.Serve("GET", "competitive/finished/more", ListFinished);
    services.Serve("GET", "public-competitions/leaderboards/{kind}",
                   std::bind_front(&RankingService::ListPublic, this));
}

QList<LoginData> RankingService::Players() const {
    QList<LoginData> players;
    for (const LeaderBoardModel& row : SampleData::Leaderboard(m_accounts.All())) {
        const Account* account = m_accounts.ById(row.UserID);
        players.append(account ? account->profile : SampleData::Rival(row.UserID)->profile);
    }
    return players;
}

QList<RankingService::Row> RankingService::Ranked(const Score& scoreOf, const Score& gamesOf) const {
    QList<Row> rows;
    for (const LoginData& player : Players())
        rows.append({player.ID, false, player.DisplayName, player.Avatar, scoreOf(player), gamesOf(player)});
    SortByScore(rows);
    return rows;
}

Response RankingService::ListPlayers(const Request& request) const {
    return RankedPage(Ranked([](const LoginData& player) { return 10 * player.Win + player.Cup; }, GamesOf), request);
}

Response RankingService::ListOfficial(const Request& request) const {
    const int competition = request.Number("id").value_or(0);
    const int type = request.Number("periodType").value_or(0);
    return RankedPage(
        RankedIn(competition, type), request,
        {{"competitionId", competition}, {"periodType", type}, {"periodKey", request.Value("periodKey")}});
}

QList<RankingService::Row> RankingService::RankedIn(int competition, int periodType) const {
    const auto score = [&](const LoginData& player) {
        return 20 + (player.ID * 131 + competition * 37 + periodType * 11) % 400;
    };
    return Ranked(score, [&](const LoginData& player) { return 1 + score(player) / 12; });
}

/// All at once; the first ones have a prize.
Response RankingService::ListWinners(const Request& request) const {
    const int competition = request.Number("id").value_or(0);
    const Json mark{{"competitionId", competition}, {"periodType", 0}, {"periodKey", "TOTAL"}};
    Json winners = RankedRows(RankedIn(competition, 0).mid(0, WinnerCount), 0, mark);
    for (int place = 0; place < PrizeCount; ++place)
        winners[place]["prizeSnapshotJson"] = R"({"diamonds":500})";
    return Response::FromJson(winners);
}

Response RankingService::ListHosts(const Request& request) const {
    const auto place = [](const LoginData& host) { return std::tuple(-host.PlayTimeGod, -host.GodCount, host.ID); };
    QList<LoginData> hosts = Players();
    hosts.removeIf([&](const LoginData& host) {
        return host.GodCount == 0 ||
               (request.Number("lastUserId") &&
                place(host) <= std::tuple(-request.Number("lastPlayTimeGod").value_or(0),
                                          -request.Number("lastGodCount").value_or(0), *request.Number("lastUserId")));
    });
    std::ranges::sort(hosts, {}, place);

    Json items = Json::array();
    for (const LoginData& host : hosts.mid(0, PageSize)) {
        items.push_back({{"displayName", host.DisplayName},
                         {"userId", host.ID},
                         {"avatar", host.Avatar},
                         {"playTimeGod", host.PlayTimeGod},
                         {"godCount", host.GodCount}});
    }
    Json answer{{"items", items}, {"hasMore", hosts.size() > PageSize}};
    if (hosts.size() > PageSize) {
        const LoginData& last = hosts[PageSize - 1];
        answer.update(
            {{"nextPlayTimeGod", last.PlayTimeGod}, {"nextGodCount", last.GodCount}, {"nextUserId", last.ID}});
    }
    return Response::FromJson(answer);
}

// A cursor is the snapshot's number and the count of rows before the page.
Response RankingService::ListPublic(const Request& request) const {
    const QString kind = request.Value("kind");
    const QString period = request.Value("period");
    const QStringList cursor = request.Value("cursor").split('-');
    const bool isFirst = cursor.size() != 2;
    if (!isFirst && cursor[0].toInt() != m_snapshot)
        return Expired();

    const int days = period == "7d" ? 7 : period == "30d" ? 30 : 365;
    const auto games = [&](int id) { return 1 + id * 17 % days; };
    QList<Row> rows = Ranked([&](const LoginData& player) { return games(player.ID) * (40 + player.ID % 23); },
                             [&](const LoginData& player) { return games(player.ID); });
    for (int clan = 0; kind != "recipients" && clan < SampleData::ClanNames().size(); ++clan) {
        const int id = SampleData::FirstClanId + clan;
        rows.append({id, true, SampleData::ClanNames()[clan], clan, games(id) * 55, games(id)});
    }
    SortByScore(rows);

    const qsizetype first = isFirst ? 0 : std::max(cursor[1].toInt(), 0);
    const qsizetype end = std::min<qsizetype>(first + PageSize, rows.size());
    Json items = Json::array();
    for (qsizetype place = first; place < end; ++place) {
        const Row& row = rows[place];
        items.push_back({{"displayName", row.name},
                         {"entityType", int(row.isClan)},
                         {"entityId", row.id},
                         {row.isClan ? "clanAvatar" : "avatar", row.avatar},
                         {"rank", place + 1},
                         {"completedPublicGames", row.games},
                         {"rankingValue", row.score}});
        if (kind == "satisfaction") {
            items.back()["ratingCount"] = 5 * row.games;
            items.back()["ratingAverage"] = 5 - 0.02 * double(place);
        }
    }
    Json data{{"kind", kind},
              {"period", period},
              {"snapshotId", QString::number(m_snapshot)},
              {"asOfUtc", Time::UtcNow().date().startOfDay(Qt::UTC).toString(Qt::ISODate)},
              {"hasMore", end < rows.size()},
              {"items", items}};
    if (end < rows.size())
        data["nextCursor"] = QString("%1-%2").arg(m_snapshot).arg(end);
    return Response::FromJson({{"success", true}, {"data", data}});
}

} // namespace Dravelin::Local
