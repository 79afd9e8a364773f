/*
 * Plays whole games through guest connections, then reads what is left of them through the results
 * client. Start() builds the servers on the test's data folder and an ApiClient from the settings
 * they hand out. Enter() puts a Guest into a room, and ClientOf() signs requests with a newly
 * issued token; both rely on the account store of the current servers. A second Start() replaces
 * the servers and the ApiClient, so clients and account references taken earlier must not be used
 * after it.
 */
#include "localserver/results/ResultsService.h"
#include "api/ApiClient.h"
#include "localserver/LocalServers.h"
#include "localserver/backend/SampleData.h"
#include "localserver/game/SimulatedGames.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"
#include "protocol/results/ResultsJson.h"
#include "services/hub/ResultsClient.h"
#include "tests/support/SceneTest.h"
#include "tests/support/guest/Guest.h"

namespace Dravelin::Local {
namespace {

using namespace Results;

class ResultsServiceTest : public SceneTest {
public:
    ResultsServiceTest() { Start(); }

    /// The second time, as after a restart.
    void Start() {
        // The old servers must be gone before the new ones are built. Assignment alone would
        // construct the new ones first, and both would be alive on the same folder.
        servers.reset();
        servers = std::make_unique<LocalServers>(Services::Options{dataFolder.filePath("servers")});
        // A fixed seed makes the simulated games repeatable. It is set again on each start because
        // the service is a new object.
        servers->Get<SimulatedGames>().seed = 1;
        const auto options = FromJson<ApiOptions>(servers->clientSettings["api"]);
        m_api = std::make_shared<ApiClient>(options.endpoints[0], options, [] { return QString(); });
    }

    // Creates the account on first use, so later calls with the same name reach the same one.
    Account& AccountOf(const QString& username) {
        Account* account = servers->Accounts().ByUsername(username);
        return account ? *account : servers->Accounts().Create(username, "secret", username);
    }
    // The transport gets a bare pointer to m_api, so the client is of use only until the next
    // Start().
    ResultsClient ClientOf(Account& account) {
        return ResultsClient(
            {std::make_shared<ApiUserTransport>(m_api.get()), servers->Accounts().IssueToken(account)});
    }
    // Authentication must be answered before the room request goes out. The %1 in the request is
    // replaced by the room's id, and the caller owns the connection.
    std::unique_ptr<Guest> Enter(const Room& room, const QString& username, const QString& request) {
        auto guest = std::make_unique<Guest>(*this, room.Port());
        guest->Say(QString("ath^%1^%2^device^100").arg(username, servers->Accounts().IssueToken(AccountOf(username))));
        guest->Hear("gau^");
        guest->Say(request.arg(room.Record().id));
        guest->Hear("gau^");
        return guest;
    }

    // Declared before m_api, so that at the end of a test the client is destroyed before the
    // servers it talks to.
    std::unique_ptr<LocalServers> servers;

private:
    std::shared_ptr<ApiClient> m_api;
};

TEST_F(ResultsServiceTest, AGameOfEitherKindLeavesAReportOfWhatHappenedInIt) {
    for (const int scenario : {int(GameMode::Takavar), int(GameMode::Zive)}) {
        SCOPED_TRACE(scenario);
        Room& room = servers->Get<GameServers>().OpenRoom(
            {.record = {.name = "میز", .MaxUser = 10, .CreatorUsername = "host", .SenarioIndex = scenario}});
        const auto host = Enter(room, "host", "jtr^%1^^{}");
        host->Say("sag^host^{}");
        host->Hear("sgr^1");
        const auto player = Enter(room, "player", "jtr^%1^^{}");
        const auto viewer = Enter(room, "viewer", "jav^%1^");
        // Simulated players take the seats that are left, which gives the full board of ten
        // expected below.
        while (room.FreeSeatCount() > 0)
            room.SeatSimulated();
        // This identity is the key for each later question about the game, and it is also what
        // stops the room from starting again.
        const QUuid game = room.Record().roomIdentity;
        ASSERT_TRUE(room.StartGame());
        player->HearLater("gst^");
        // Two likes and one dislike, which must come back as likesGiven 2 and dislikesGiven 1.
        for (const char* reaction : {"lik", "lik", "dlk"})
            player->Say(QString("gcm^%1`0").arg(reaction));
        player->HearLater("gfn^");

        const ResultsClient client = ClientOf(AccountOf("player"));
        EXPECT_EQ(Await(client.Board(game)).Error().HttpStatus, 404) << "it is being written";
        // The report is not there as soon as the game ends: the board gives 404 until WorkSeconds
        // have passed, and the extra 0.1 steps just over that limit.
        Advance(ResultsService::WorkSeconds + 0.1);
        const Scoreboard board = Await(client.Board(game)).Value();
        EXPECT_EQ(board.Players.size(), 10);
        const int playerId = AccountOf("player").profile.ID;
        const PersonalResult mine = Await(client.Mine(game, playerId)).Value();
        ResultsJson::Match(board, mine);
        EXPECT_EQ(mine.Player->Statistics["likesGiven"], 2);
        EXPECT_EQ(mine.Player->Statistics["dislikesGiven"], 1);
        EXPECT_GT(mine.PresenceSeconds(), 60);

        const UserGameHistory past = SampleData::History(AccountOf("player")).first();
        EXPECT_EQ(std::pair(past.Name, past.Senario), std::pair(QString("میز"), scenario));

        const int hostId = AccountOf("host").profile.ID;
        const ResultsClient hostClient = ClientOf(AccountOf("host"));
        EXPECT_EQ(Await(hostClient.Mine(game, hostId)).Value().Role, "god");
        // Someone who only watched may read the board, but has no personal result and no vote,
        // hence the two 403 answers.
        const ResultsClient viewerClient = ClientOf(AccountOf("viewer"));
        EXPECT_TRUE(Await(viewerClient.Board(game)).IsSuccess());
        EXPECT_EQ(Await(viewerClient.Mine(game, 1)).Error().HttpStatus, 403);
        EXPECT_EQ(Await(viewerClient.Vote(game)).Error().HttpStatus, 403);
        // On the second round the player has two games behind them, so this also shows that the
        // newest comes first.
        EXPECT_EQ(Await(client.History(-1)).Value().Items.first().Game.Id, game);
        EXPECT_FALSE(room.StartGame()) << "one identity never serves two games";
    }
}

TEST_F(ResultsServiceTest, TheReadyAccountHasPagesOfHistoryAndItsFirstVoteStands) {
    const LoginData& ready = servers->Accounts().Ready().profile;
    const ResultsClient client = ClientOf(servers->Accounts().Ready());
    QList<HistoryEntry> entries;
    // Starts at -1 for the newest page and follows Next until it is empty. More entries than one
    // page holds means that at least two pages were joined.
    for (std::optional<qint64> next = -1; next;) {
        const HistoryPage page = Await(client.History(*next)).Value();
        entries += page.Items;
        next = page.Next;
    }
    EXPECT_GT(entries.size(), HistoryPage::Size);
    EXPECT_GT(std::ranges::count(entries, "god", &HistoryEntry::Role), 0);
    EXPECT_EQ(std::ranges::count(entries, "public", [](const HistoryEntry& entry) { return entry.Game.Kind; }), 1);
    for (const HistoryEntry& entry : std::as_const(entries))
        ResultsJson::Match(Await(client.Board(entry.Game.Id)).Value(),
                           Await(client.Mine(entry.Game.Id, ready.ID)).Value());

    // Entries run from newest to oldest: the first can still be rated, while the last is refused
    // with 409.
    const QUuid latest = entries.first().Game.Id;
    const QUuid request = QUuid::createUuid();
    EXPECT_EQ(Await(client.Rate(entries.last().Game.Id, request, 4)).Error().HttpStatus, 409) << "too late";
    EXPECT_FALSE(Await(client.Vote(latest)).Value().HasVoted);
    // Sending the same request id again gives the same answer, as a retry would need. A new id
    // with the value 1 is also answered with 4, because the first vote stands.
    for (const auto& [id, value] : {std::pair(request, 4), {request, 4}, {QUuid::createUuid(), 1}})
        EXPECT_EQ(Await(client.Rate(latest, id, value)).Value().Value, 4);
    // Restarts on the same folder. The client and the ready reference above belong to the old
    // servers, so a new client asks for the vote.
    Start();
    EXPECT_EQ(Await(ClientOf(servers->Accounts().Ready()).Vote(latest)).Value().Value, 4)
        << "it is kept with the accounts";
}

} // namespace
} // namespace Dravelin::Local
