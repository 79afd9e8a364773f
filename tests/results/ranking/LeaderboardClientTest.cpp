#include "results/ranking/LeaderboardClient.h"

#include "tests/support/ScriptedBackend.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin::Ranking {
namespace {

class LeaderboardClientTest : public CoreTest {
public:
    BoardPage Read(const QString& answer, const BoardSelection& selection = {}, const BoardCursor& cursor = {}) {
        backend->Answer(answer);
        return Await(client.ReadAsync(selection, cursor)).Value();
    }
    /// What is wrong with the answer; empty when nothing is.
    std::string ProblemOf(const QString& answer, const BoardSelection& selection = {}, const BoardCursor& cursor = {}) {
        backend->Answer(answer);
        const auto page = Await(client.ReadAsync(selection, cursor));
        try {
            if (page.IsFailure())
                std::rethrow_exception(page.Error().Exception);
            return {};
        } catch (const JsonError& error) {
            return error.what();
        }
    }

    std::shared_ptr<ScriptedBackend> backend = std::make_shared<ScriptedBackend>();
    LeaderboardClient client{{backend, "token"}};
};

QString Player(int id, int rank, const QString& more = {}) {
    return QString(R"({"userId":%1,"avatar":3,"totalScore":-5,"gamesCount":2,"rank":%2%3})")
        .arg(id)
        .arg(rank)
        .arg(more);
}

QString Host(int minutes, int games, int id) {
    return QString(R"({"displayName":" ","userId":%3,"avatar":3,"playTimeGod":%1,"godCount":%2})")
        .arg(minutes)
        .arg(games)
        .arg(id);
}

QString Public(const QString& items, const QString& more = R"("hasMore":false)", const QString& kind = "organizers") {
    return QString(R"({"success":true,"data":{"kind":"%3","period":"all","snapshotId":"s1",)"
                   R"("asOfUtc":"2026-01-02T03:04:05",%1%2}})")
        .arg(items.isEmpty() ? "" : "\"items\":[" + items + "],", more, kind);
}

TEST_F(LeaderboardClientTest, APageOfPlayersGoesOnUntilOneIsEmpty) {
    const BoardPage page =
        Read('[' + Player(57, 4) + ',' + Player(58, 9, R"(,"displayName":"نام")") + ']', {}, {.Rank = 3});
    EXPECT_EQ(backend->LastRequest(), "competitive/alltime/more?lastRank=3&pageSize=20");
    EXPECT_EQ(page.Items[0].Name, "کاربر 57");
    EXPECT_EQ(page.Items[0].ArtworkKey(), "avatar/3");
    EXPECT_EQ(page.Items[1].Name, "نام");
    EXPECT_TRUE(page.HasMore);
    EXPECT_EQ(page.Next.Rank, 9);

    const BoardPage end = Read("[]", {}, page.Next);
    EXPECT_FALSE(end.HasMore);
    EXPECT_EQ(end.Next.Rank, 9);
}

TEST_F(LeaderboardClientTest, HostsAreNumberedInTheOrderOfTheirMinutes) {
    const BoardSelection hosts{.Kind = BoardKind::Hosts};
    const auto answer = [](const QStringList& rows, const QString& more = R"("hasMore":false)") {
        return QString(R"({"items":[%1],%2})").arg(rows.join(','), more);
    };
    const QString next = R"("hasMore":true,"nextPlayTimeGod":120,"nextGodCount":2,"nextUserId":4)";
    const QStringList rows{Host(120, 3, 9), Host(120, 3, 12), Host(120, 2, 4)};

    const BoardPage page = Read(answer(rows, next), hosts);
    EXPECT_EQ(page.Items[2].Rank, 3);
    EXPECT_EQ(Read(answer({Host(120, 2, 5)}), hosts, page.Next).Items[0].Rank, 4);
    EXPECT_EQ(backend->LastRequest(),
              "services/GetGodLeaderboard?pageSize=20&lastPlayTimeGod=120&lastGodCount=2&lastUserId=4");
    EXPECT_EQ(ProblemOf(answer({Host(120, 3, 12), Host(120, 3, 9)}), hosts), "Host cursor did not advance.");
    EXPECT_EQ(ProblemOf(answer(rows), hosts, page.Next), "Host cursor did not advance.");
    EXPECT_EQ(ProblemOf(answer(rows.mid(0, 2), next), hosts), "Host continuation does not match its last row.");
}

TEST_F(LeaderboardClientTest, APublicPageBelongsToItsSnapshotAndSelection) {
    const QString clan =
        R"({"entityType":1,"entityId":57,"clanAvatar":-3,"rank":1,"completedPublicGames":2,"rankingValue":3)";
    const QString user = R"({"entityType":0,"entityId":57,"rank":2,"completedPublicGames":2,"rankingValue":3)";
    const BoardSelection organizers{.Kind = BoardKind::Public};
    const BoardSelection recipients{.Kind = BoardKind::Public, .PublicKind = "recipients"};
    const BoardSelection satisfaction{.Kind = BoardKind::Public, .PublicKind = "satisfaction"};
    const QString more = R"("hasMore":true,"nextCursor":"a b")";

    const BoardPage page = Read(Public(clan + "}," + user + '}', more), organizers);
    EXPECT_EQ(page.Items[0].ArtworkKey(), "clan/avatar/1");
    EXPECT_EQ(page.Items[0].Name, "57");
    EXPECT_EQ(page.Items[1].ArtworkKey(), QString());
    EXPECT_EQ(page.AsOf, QDateTime(QDate(2026, 1, 2), QTime(3, 4, 5), Qt::UTC));
    EXPECT_EQ(Read(Public({}), organizers, page.Next).Items.size(), 0);
    EXPECT_TRUE(backend->LastRequest().endsWith("organizers?period=all&count=20&cursor=a%20b"));

    EXPECT_EQ(ProblemOf(Public({}, more), organizers, page.Next), "Invalid public continuation.");
    EXPECT_EQ(ProblemOf(Public({}), organizers, {.Snapshot = "s2"}), "Public snapshot changed.");
    EXPECT_EQ(ProblemOf(Public({}), recipients), "Public selection changed.");
    EXPECT_EQ(ProblemOf(Public(clan + '}', R"("hasMore":false)", "recipients"), recipients), "Invalid identity kind.");
    for (const auto& [rating, isFit] : {std::pair("4", true), {"4.25", true}, {"5.01", false}, {"\"4\"", false}}) {
        const QString row = user + R"(,"ratingCount":7,"ratingAverage":)" + rating + '}';
        EXPECT_EQ(ProblemOf(Public(row, R"("hasMore":false)", "satisfaction"), satisfaction).empty(), isFit) << rating;
    }
}

TEST_F(LeaderboardClientTest, AnAnswerThatBreaksItsContractIsRefusedWhole) {
    const BoardSelection official{.Kind = BoardKind::Official, .CompetitionId = 4};
    const QString mark = R"(,"competitionId":4,"periodType":0,"periodKey":)";
    EXPECT_EQ(ProblemOf('[' + Player(1, 1, mark + "\"TOTAL\"") + ']', official), "");
    EXPECT_EQ(ProblemOf('[' + Player(1, 1, mark + "\"total\"") + ']', official), "Official selection changed.");

    QStringList tooMany;
    for (int rank = 1; rank <= LeaderboardClient::PageSize + 1; ++rank)
        tooMany.append(Player(rank, rank));
    for (const QString& answer :
         {QString(), QString("{}"), QString("[1]"), '[' + tooMany.join(',') + ']', '[' + Player(1, 0) + ']',
          '[' + Player(1, 5) + ',' + Player(2, 5) + ']', '[' + Player(1, 5) + ',' + Player(1, 6) + ']',
          '[' + Player(1, 1, R"(,"RANK":1)") + ']', '[' + Player(1, 1) + "][]", '[' + Player(1, 1) + "/**/]",
          QString(2 * 1024 * 1024 - 1, ' ') + "[]"})
        EXPECT_NE(ProblemOf(answer), "") << answer.left(80).toStdString();
}

TEST_F(LeaderboardClientTest, CompetitionsAreRunningOrStandInTheArchive) {
    const QString periods = R"("leaderboards":[{"periodType":0,"periodKey":"TOTAL","title":""}])";
    const auto running = [&](const QString& items) {
        backend->Answer(R"({"items":[)" + items + "]}");
        return Await(client.CompetitionsAsync());
    };
    const QString four = R"({"isAllTime":false,"competitionId":4,"title":"","status":2,)" + periods + '}';
    EXPECT_EQ(running(R"({"isAllTime":true},)" + four).Value().size(), 1);
    for (const QString& broken : {four + ',' + four, QString(four).replace("\"status\":2", "\"status\":3"),
                                  QString("{}"), QString(four).replace(periods, R"("leaderboards":[])")})
        EXPECT_TRUE(running(broken).IsFailure()) << broken.toStdString();

    const auto finished = [&](const QList<int>& ids, int after) {
        QStringList rows;
        for (const int id : ids)
            rows.append(QString(R"({"id":%1,"title":"","status":3})").arg(id));
        backend->Answer('[' + rows.join(',') + ']');
        return Await(client.FinishedAsync(after));
    };
    EXPECT_EQ(finished({40, 39, 12}, -1).Value().last().Periods.first().Key, "TOTAL");
    EXPECT_TRUE(finished({12}, 12).IsFailure());
}

TEST_F(LeaderboardClientTest, AWrongQuestionIsNeverSent) {
    const auto isRefused = [&](const BoardSelection& selection, const BoardCursor& cursor = {}) {
        return Await(client.ReadAsync(selection, cursor)).Error().Kind == ApiErrorKind::InvalidRequest;
    };
    EXPECT_TRUE(isRefused({}, {.Rank = -2}));
    EXPECT_TRUE(isRefused({.Kind = BoardKind::Hosts}, {.HostMinutes = 1, .HostGames = 1}));
    EXPECT_TRUE(isRefused({.Kind = BoardKind::Official}));
    EXPECT_TRUE(isRefused({.Kind = BoardKind::Public, .PublicKind = "../x"}));
    EXPECT_EQ(Await(client.FinishedAsync(0)).Error().Kind, ApiErrorKind::InvalidRequest);
    EXPECT_TRUE(backend->requests.isEmpty());
}

TEST_F(LeaderboardClientTest, ARefusalCarriesTheServicesCode) {
    const auto codeOf = [&](const ApiResult<QString>& answer) {
        backend->answer = answer;
        return Await(client.ReadAsync({.Kind = BoardKind::Public}, {})).Error().Message;
    };
    const auto refused = [](const QString& body) { return ApiError(ApiErrorKind::Http, "Gone.", 410, {}, body); };
    EXPECT_EQ(codeOf(refused(R"({"code":"SnapshotExpired"})")), LeaderboardClient::SnapshotExpired);
    EXPECT_EQ(codeOf(refused("<html>")), "Gone.");
    EXPECT_EQ(codeOf(ApiResult<QString>::Ok(R"({"success":false,"code":"Closed"})")), "Closed");
}

} // namespace
} // namespace Dravelin::Ranking
