#include "api/ApiClient.h"
#include "api/UserTransport.h"
#include "competitions/judging/CompetitionJson.h"
#include "competitions/judging/LocalCompetitionResult.h"
#include "competitions/official/OfficialApi.h"
#include "localserver/LocalServers.h"
#include "localserver/competitions/PrizeGiving.h"
#include "localserver/competitions/PrizeLedger.h"
#include "localserver/game/SimulatedGames.h"
#include "localserver/ranking/RankingService.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Lobby.h"
#include "localserver/rooms/Room.h"
#include "tests/support/SceneTest.h"
#include "tests/support/guest/Guest.h"

#include <QCryptographicHash>

namespace Dravelin::Local {
namespace {

using namespace Competitions;
using Fault = CompetitionDesk::Fault;

class CompetitionServiceTest : public SceneTest {
public:
    static constexpr int Gems = 2500;

    CompetitionServiceTest() { Start(); }

    /// The second time, as after a restart.
    void Start() {
        room.reset();
        guest.reset();
        servers.reset();
        servers = std::make_unique<LocalServers>(Services::Options{dataFolder.filePath("servers")});
        servers->Get<SimulatedGames>().seed = 1;
        player = &servers->Accounts().Ready();
        token = servers->Accounts().IssueToken(*player);
        const auto options = FromJson<ApiOptions>(servers->clientSettings["api"]);
        m_api = std::make_shared<ApiClient>(options.endpoints[0], options, [] { return QString(); });
        guest = SignIn(Games().LobbyServer().Port());
    }

    GameServers& Games() { return servers->Get<GameServers>(); }
    CompetitionDesk& Desk() { return servers->Get<CompetitionDesk>(); }

    std::unique_ptr<Guest> SignIn(int port) {
        auto signedIn = std::make_unique<Guest>(*this, port);
        signedIn->Say(QString("ath^player^%1^device^100").arg(token));
        signedIn->Hear("are^1");
        return signedIn;
    }
    static void Send(Guest& asker, const QString& operation, const Json& body, const QUuid& id,
                     std::optional<QUuid> roomId = {}) {
        asker.Say("pcq^" + LobbyWire::Encode(
                               LobbyRequest{.RequestId = id, .Operation = operation, .RoomId = roomId, .Body = body}));
    }
    /// What nobody has asked for is passed over.
    static LobbyReply HearReply(Guest& asker) {
        while (true) {
            auto reply = LobbyWire::Decode<LobbyReply>(QString(asker.Hear("pca^").last()).remove("pca^"));
            if (reply.Operation != "competition-stage")
                return reply;
        }
    }
    /// Over the lobby's link.
    LobbyReply Ask(const QString& operation, const Json& body = Json::object(), const QUuid& id = QUuid::createUuid()) {
        Send(*guest, operation, body, id, roomId);
        return HearReply(*guest);
    }

    static Json GemPrizes(std::initializer_list<int> amounts) {
        Json prizes = Json::array();
        for (const int gems : amounts)
            prizes.push_back({{"rank", prizes.size() + 1},
                              {"prizeType", 1},
                              {"cardId", nullptr},
                              {"diamonds", gems},
                              {"title", nullptr}});
        return prizes;
    }
    Json Definition(const QString& password = {}) const {
        const RoomName& name = player->roomNames.first();
        const QByteArray hash = QCryptographicHash::hash(password.toUtf8(), QCryptographicHash::Sha256);
        return ToJson(LobbyDefinition{.RoomName = name.name,
                                      .RoomId = name.id,
                                      .ScenarioId = GameMode::Takavar,
                                      .PlayerCount = 10,
                                      .Chair = 75,
                                      .IsPublic = password.isEmpty(),
                                      .PasswordHash = QString::fromLatin1(hash.toHex().toUpper())});
    }
    /// Gives the preparation's id.
    QUuid Quote(const Json& prizes = GemPrizes({1500}), int tieBreakMode = 0, int awardMode = 0) {
        const QUuid id = QUuid::createUuid();
        const LobbyReply reply = Ask("prepare",
                                     {{"definition", Definition()},
                                      {"awardMode", awardMode},
                                      {"tieBreakMode", tieBreakMode},
                                      {"prizes", prizes}},
                                     id);
        EXPECT_EQ(reply.Code, "Quoted");
        return id;
    }
    LobbyReply Create(const QUuid& preparation, const QUuid& id = QUuid::createUuid()) {
        return Ask("create", {{"preparationId", ToJson(preparation)}, {"password", ""}}, id);
    }
    /// Gives the preparation's id, too; the room is then the one that `Ask` asks about.
    QUuid MakeRoom(const Json& prizes = GemPrizes({1500}), int tieBreakMode = 0, int awardMode = 0) {
        const QUuid preparation = Quote(prizes, tieBreakMode, awardMode);
        roomId = FromJson<QUuid>(Create(preparation).Data.at("roomId"));
        return preparation;
    }
    /// From the player's entering that room, as its moderator, to the end of its game.
    Room& PlayAsModerator() {
        Room& table = *Games().FindRoom(*roomId);
        room = SignIn(table.Port());
        room->Say(QString("jtr^%1^^{}").arg(table.Record().id));
        room->Say("sag^player^{}");
        room->Hear("sgr^1");
        EXPECT_TRUE(table.StartGame());
        room->HearLater("gfn^");
        return table;
    }
    Json StateOf(const QUuid& preparation) { return Ask("preparation", {{"preparationId", ToJson(preparation)}}).Data; }
    Json Find(const QUuid& preparation, const QUuid& operation) {
        return Ask("operation", {{"preparationId", ToJson(preparation)}, {"operationId", ToJson(operation)}}).Data;
    }

    /// The data of the backend's answer; of a refusal, its status.
    Json Http(const ApiResult<QString>& result) {
        return result.IsSuccess() ? ParseJson(result.Value().toUtf8()) : Json(result.Error().HttpStatus);
    }
    std::shared_ptr<IUserTransport> Transport() const { return std::make_shared<ApiUserTransport>(m_api.get()); }
    Json Get(const QString& path) { return Http(Await(Transport()->GetAsync(path, token, {}))); }
    Json Post(const QString& path, const Json& body) {
        return Http(Await(Transport()->PostAsync(path, body, token, {})));
    }

    std::unique_ptr<LocalServers> servers;
    Account* player = nullptr;
    QString token;
    /// On the lobby's link, and on the room's.
    std::unique_ptr<Guest> guest;
    std::unique_ptr<Guest> room;
    std::optional<QUuid> roomId;

private:
    std::shared_ptr<ApiClient> m_api;
};

const Json Unsettled{{"found", false}, {"accepted", false}};
const Json Accepted{{"found", true}, {"accepted", true}};
const Json Refused{{"found", true}, {"accepted", false}};

TEST_F(CompetitionServiceTest, ARepeatedRequestGetsItsFirstAnswerAndMovesNothing) {
    const QUuid preparation = Quote(), creation = QUuid::createUuid();
    Desk().SetFault("create", Fault::Dropped());
    Desk().SetFault("create", Fault::Lost());
    const Json body{{"preparationId", ToJson(preparation)}, {"password", ""}};
    Send(*guest, "create", body, creation);
    EXPECT_EQ(StateOf(preparation)["state"]["currentState"], "Quoted");
    EXPECT_EQ(player->profile.Gem, Gems);
    Send(*guest, "create", body, creation);
    EXPECT_EQ(StateOf(preparation)["state"]["currentState"], "RoomReady") << "carried out without an answer";
    for (int repeat = 0; repeat < 2; ++repeat) {
        const LobbyReply reply = Create(preparation, creation);
        EXPECT_EQ(reply.Code, "Created");
        roomId = FromJson<QUuid>(reply.Data["roomId"]);
        EXPECT_EQ(player->profile.Gem, Gems - 1500);
    }
    EXPECT_EQ(Create(preparation).Code, "PreparationRetired") << "a preparation serves one creation";
    EXPECT_EQ(StateOf(preparation)["reservationRejected"], false);

    const Json snapshot = Ask("prizes").Data;
    Json edit{{"expectedStateVersion", snapshot["stateVersion"]},
              {"contextVersion", snapshot["contextVersion"]},
              {"prizeVersion", snapshot["prizeVersion"]},
              {"prizes", GemPrizes({1600})}};
    const Json quote = Ask("edit-quote", edit).Data;
    EXPECT_EQ(quote["deltaDiamonds"], 100);
    edit["quoteId"] = quote["quoteId"];
    const QUuid commit = QUuid::createUuid();
    EXPECT_EQ(Find(preparation, commit), Unsettled);
    for (int repeat = 0; repeat < 2; ++repeat)
        EXPECT_EQ(Ask("edit-commit", edit, commit).Code, "Ok");
    EXPECT_EQ(Find(preparation, commit), Accepted);
    const QUuid second = QUuid::createUuid();
    EXPECT_EQ(Ask("edit-commit", edit, second).Code, "PrizeVersionConflict");
    EXPECT_EQ(Find(preparation, second), Refused);
    EXPECT_EQ(player->profile.Gem, Gems - 1600);

    const QUuid cancellation = QUuid::createUuid();
    for (int repeat = 0; repeat < 2; ++repeat)
        EXPECT_EQ(
            Ask("cancel-preparation", {{"preparationId", ToJson(preparation)}}, cancellation).Data["currentState"],
            "Refunded");
    EXPECT_EQ(player->profile.Gem, Gems);
}

TEST_F(CompetitionServiceTest, ACreationThatWasRefusedOrNeverCameSettlesByItself) {
    const QUuid poor = Quote(GemPrizes({3000}));
    EXPECT_EQ(Create(poor).Code, "InsufficientBalance");
    EXPECT_EQ(StateOf(poor)["reservationRejected"], true);

    const QUuid unused = Quote();
    EXPECT_EQ(StateOf(unused)["retired"], false);
    Time::Skip(PrizeLedger::QuoteSeconds);
    EXPECT_EQ(StateOf(unused)["retired"], true);
    EXPECT_EQ(StateOf(unused)["hasReservationAttempt"], false);
    EXPECT_EQ(Create(unused).Code, "QuoteExpired") << "it may still arrive";

    const QUuid left = Quote();
    EXPECT_EQ(Ask("cancel-preparation", {{"preparationId", ToJson(left)}}).Data["currentState"], "Abandoned");
    EXPECT_EQ(Create(left).Code, "PreparationRetired");
    EXPECT_EQ(player->profile.Gem, Gems);
}

TEST_F(CompetitionServiceTest, ARoomWithoutAResultIsRefunded) {
    const std::function<void()> ends[] = {
        [&] { guest->Say("rrd^" + ToJson(*roomId).get<QString>()), guest->Hear("dok^"); },
        [&] {
            ASSERT_TRUE(Games().FindRoom(*roomId)->StartGame());
            Advance(3);
            Games().RemoveRoom(*Games().FindRoom(*roomId));
        },
        [&] { Start(); }};
    for (const auto& end : ends) {
        const QUuid preparation = MakeRoom();
        EXPECT_EQ(player->profile.Gem, Gems - 1500);
        end();
        EXPECT_EQ(player->profile.Gem, Gems);
        EXPECT_EQ(StateOf(preparation)["state"]["currentState"], "Refunded");
    }
}

TEST_F(CompetitionServiceTest, StrictServersTakeTheirTimeForARefund) {
    Games().isStrict = true;
    const QUuid preparation = MakeRoom();
    const Json key{{"preparationId", ToJson(preparation)}};
    EXPECT_EQ(Ask("cancel-preparation", key).Code, "CancelRequested");
    EXPECT_EQ(player->profile.Gem, Gems - 1500);
    Advance(PrizeLedger::RefundSeconds + 1);
    EXPECT_EQ(StateOf(preparation)["state"]["currentState"], "Refunded");
    EXPECT_EQ(player->profile.Gem, Gems);
}

TEST_F(CompetitionServiceTest, WhatACompetitionCannotHaveIsRefusedBeforeItIsPaid) {
    servers->baseInfo.GemChair = servers->baseInfo.GemRoom = 10;
    const auto codeOf = [&](const Json& change, const Json& prizes) {
        Json definition = Definition();
        definition.update(change);
        return Ask("prepare", {{"definition", definition}, {"awardMode", 0}, {"tieBreakMode", 0}, {"prizes", prizes}})
            .Code;
    };
    EXPECT_EQ(codeOf({{"Background", 3}}, GemPrizes({1500})), "BaseCostUnsupported");
    EXPECT_EQ(codeOf({{"Chair", 3}}, GemPrizes({1500})), "BaseCostUnsupported");
    EXPECT_EQ(codeOf({{"RoomName", "نام دیگری"}}, GemPrizes({1500})), "InvalidRoomIdentity");
    EXPECT_EQ(codeOf({{"PlayerCount", 3}}, GemPrizes({1500})), "ConfigurationChanged");
    EXPECT_EQ(codeOf(Json::object(), GemPrizes({1499})), "DiamondPrizeBelowMinimum");
    EXPECT_EQ(codeOf(Json::object(), GemPrizes({})), "InvalidPrizeCount");
    EXPECT_EQ(Ask("cards", {{"page", 1}}).Data["items"].size(), 24);
    EXPECT_FALSE(Ask("cards", {{"page", 2}}).Data["items"].empty());
}

TEST_F(CompetitionServiceTest, TheModeratorsBreakATieAndEachPrizeIsPaidOnce) {
    Json prizes = GemPrizes({1500, 0});
    prizes[1].update({{"prizeType", 0}, {"cardId", 101}});
    const QUuid preparation = MakeRoom(prizes, 1);
    const int left = player->profile.Gem;
    Room& table = PlayAsModerator();
    EXPECT_EQ(table.PlayerSeats().size(), 10);
    Advance(PrizeGiving::PauseSeconds + 1);

    Send(*room, "competition-state", Json::object(), QUuid::createUuid());
    const Json stage = HearReply(*room).Data;
    EXPECT_EQ(stage["state"], "Judging");
    const QString path = "public-competitions/" + stage["competitionId"].get<QString>();
    const auto competition = FromJson<QUuid>(stage["competitionId"]);
    const JudgeState sheet = CompetitionJson::Judging(Get(path + "/judging")["data"], competition);
    EXPECT_TRUE(sheet.CanJudge);
    const int chosen = sheet.Candidates.lastKey();
    const JudgeInvitation invitation =
        CompetitionJson::Mine(Get("public-competitions/judging/mine")["data"]).Open.value();
    EXPECT_EQ(invitation.Round, sheet.Round);
    Json ballot{{"judgeRoundId", ToJson(sheet.Round)},
                {"expectedDraftRevision", 0},
                {"ratings", {{{"userId", chosen}, {"value", 9}}}},
                {"requestId", ToJson(QUuid::createUuid())}};
    const Json receipt = Post(path + "/judging/draft", ballot);
    EXPECT_EQ(receipt["data"]["draftRevision"], 1);
    EXPECT_EQ(Post(path + "/judging/draft", ballot), receipt) << "saved once";
    EXPECT_EQ(Get("public-competitions/operations/" + ballot["requestId"].get<QString>()), receipt);
    ballot["requestId"] = ToJson(QUuid::createUuid());
    EXPECT_EQ(Post(path + "/judging/finalize", ballot), 409) << "of an older sheet";

    // The saved draft counts at the end of the minute, and a restart in between pays nothing twice.
    Advance(PrizeGiving::JudgingSeconds + 1, 0.5);
    EXPECT_EQ(Get(path + "/judging")["data"]["canJudge"], false);
    Start();
    Advance(5);
    for (const int restart : {0, 1}) {
        const AwardResult result = CompetitionJson::Result(Get(path + "/result")["data"], competition);
        EXPECT_TRUE(result.IsSettled());
        EXPECT_EQ(result.Awards.size(), 2);
        EXPECT_EQ(result.Awards.first().UserId, chosen);
        EXPECT_EQ(player->profile.Gem, left) << "the prizes are others'";
        EXPECT_EQ(StateOf(preparation)["state"]["currentState"], "RoomReady") << "the creation stays settled";
        if (restart == 0)
            Start();
    }
}

TEST_F(CompetitionServiceTest, WhatNobodyHasWonGoesBackHoweverTheRoomEnds) {
    constexpr double Pause = PrizeGiving::PauseSeconds + 1, Judging = PrizeGiving::JudgingSeconds + 1;
    Json prizes = GemPrizes({1500, 1500, 1500, 1500, 1500, 1500, 1500, 1500, 1500});
    prizes.push_back({{"rank", 10}, {"prizeType", 0}, {"cardId", 101}, {"diamonds", 0}, {"title", nullptr}});
    struct End {
        double secondsAfterGame;
        /// Without one only the room is closed.
        std::optional<double> secondsWithoutServers;
    };
    for (const auto& [seconds, outage] : {End(0), End(0, 0), End(Pause, Judging)}) {
        player->profile.Gem = 20'000;
        const QUuid preparation = MakeRoom(prizes, 1, 1);
        const int price = 20'000 - player->profile.Gem;
        Room& table = PlayAsModerator();
        const int left = player->profile.Gem;
        const QUuid competition = servers->Get<PrizeLedger>().Find(*roomId)->competition;
        Advance(seconds, 0.5);
        if (outage) {
            Time::Skip(*outage);
            Start();
        } else {
            Games().RemoveRoom(table);
        }
        Advance(Pause + Judging + 5, 0.5);

        const QString path = "public-competitions/" + ToJson(competition).get<QString>();
        const AwardResult result = CompetitionJson::Result(Get(path + "/result")["data"], competition);
        EXPECT_TRUE(result.IsSettled());
        EXPECT_GT(result.Awards.size(), 0);
        EXPECT_LT(result.Awards.size(), prizes.size());
        EXPECT_EQ(player->profile.Gem, left + price - 1500 * result.Awards.size());
        EXPECT_EQ(StateOf(preparation)["state"]["currentState"], "RoomReady");
    }
}

TEST_F(CompetitionServiceTest, WithoutAModeratorTheLotDecidesAndPlayersGetTheirPrizes) {
    player->profile.Gem = 20'000;
    MakeRoom(GemPrizes({1500, 1500, 1500, 1500, 1500, 1500, 1500, 1500, 1500, 1500}), 1);
    EXPECT_EQ(player->profile.Gem, 5000);
    Room& table = *Games().FindRoom(*roomId);
    room = SignIn(table.Port());
    room->Say(QString("jtr^%1^^{}").arg(table.Record().id));
    room->Hear("jra^");
    ASSERT_TRUE(table.StartGame());
    room->HearLater("gfn^");
    const int won = player->profile.Gem - 5000;
    Advance(5);
    EXPECT_EQ(player->profile.Gem, 5000 + won + 1500);

    Send(*room, "local-result", {{"page", 0}}, QUuid::createUuid());
    const LocalCompetitionResult result(HearReply(*room).Data, player->profile.ID, *roomId);
    ASSERT_TRUE(result.IsComplete());
    EXPECT_EQ(result.Value().Mine->Player->UserId, player->profile.ID);
}

TEST_F(CompetitionServiceTest, AnOfficialRoomIsMadeOnceAndItsGameCounts) {
    const QUuid creation = QUuid::createUuid();
    const Json key{{"requestId", ToJson(creation)}};
    EXPECT_EQ(Ask("official-preparation", key).Data["state"], "NotFound");
    const Json event = Ask("official-scopes", {{"page", 1}}).Data["options"][0];
    const Json body{
        {"competitionId", event["competitionId"]}, {"definition", Definition("1234")}, {"password", "1234"}};
    for (int repeat = 0; repeat < 2; ++repeat) {
        const LobbyReply reply = Ask("official-create", body, creation);
        EXPECT_EQ(reply.Code, "Created");
        roomId = FromJson<QUuid>(reply.Data["roomId"]);
    }
    EXPECT_EQ(Games().Rooms().size(), 1);
    EXPECT_EQ(player->profile.Gem, Gems);
    EXPECT_EQ(Ask("info").Data["kind"], "official");
    EXPECT_EQ(Ask("official-preparation", key).Data["state"], "Created");

    const Json game{{"gameGuid", ToJson(*roomId)}};
    EXPECT_EQ(Ask("official-status", game).Data["archiveState"], "Pending");
    Room& table = *Games().FindRoom(*roomId);
    room = SignIn(table.Port());
    room->Say(QString("jtr^%1^1234^{}").arg(table.Record().id));
    room->Hear("jra^");
    Send(*room, "competition-state", Json::object(), QUuid::createUuid());
    EXPECT_EQ(HearReply(*room).Code, "PermissionDenied");
    ASSERT_TRUE(table.StartGame());
    room->HearLater("gfn^");
    EXPECT_EQ(Ask("official-status", game).Data["competitiveResultAccepted"], true);
    const OfficialApi api({Transport(), token});
    const auto placesAfter = [&](int rank, bool winners) {
        return Await(api.Rankings(event["competitionId"], rank, winners)).Value();
    };
    EXPECT_EQ(placesAfter(placesAfter(-1, false).last().Rank, false).size(), OfficialApi::PageSize);
    EXPECT_GT(placesAfter(-1, true).size(), OfficialApi::PageSize);
    Start();
    EXPECT_EQ(Ask("official-preparation", key).Data["state"], "Retired");
}

} // namespace
} // namespace Dravelin::Local
