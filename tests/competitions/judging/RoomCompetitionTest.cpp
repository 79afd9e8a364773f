#include "competitions/lobby/PublicLobbyBridge.h"
#include "localserver/rooms/Room.h"
#include "protocol/rooms/LobbyWire.h"
#include "settings/GameState.h"
#include "tests/competitions/judging/JudgingClient.h"

namespace Dravelin::Competitions {
namespace {

using Local::Fault;

/// In a room whose competition the test tells.
class RoomCompetitionTest : public JudgingClient {
public:
    RoomCompetitionTest() {
        driver.OpenLobby();
        Expect("the lobby's competitions", [] { return PublicLobbyBridge::Active->isStartEnabled; });
        sheet.game = awardedGame = driver.OpenRoom({}).Record().roomIdentity;
        board.Game.Id = sheet.game;
        driver.Room().Answer(MessageType::PublicLobbyRequest, [this](Local::Peer& peer, const RoomMessage& message) {
            const auto request = LobbyWire::Decode<LobbyRequest>(message.Text(0));
            asked += request.Operation;
            LobbyReply reply = AnswerTo(request);
            reply.RequestId = request.RequestId;
            peer.Send(Packet(reply));
            return true;
        });
    }

    void SitDown() {
        driver.Enter();
        Network().JoinRoom(driver.Room().Record().id, {});
        driver.Settle();
    }

    static QString Packet(const LobbyReply& reply) {
        return Message::Create(MessageType::PublicLobbyReply, LobbyWire::Encode(reply));
    }
    LobbyReply AnswerTo(const LobbyRequest& request) const {
        LobbyReply reply{.Version = 1, .Operation = request.Operation, .Code = "Ok", .Data = Stage()};
        if (!isCompetition)
            reply.Code = "PermissionDenied";
        else if (request.Operation == "local-result")
            reply.Data = LocalPage();
        return reply;
    }
    Json Stage() const {
        return {{"gameGuid", ToJson(sheet.game)}, {"competitionId", ToJson(competition)},
                {"resultReady", hasResult},       {"state", sheet.state},
                {"narrationEnded", isNarrated},   {"judgeRoundId", ToJson(sheet.round)}};
    }
    Json LocalPage() const {
        return {{"userId", Account().UserId},
                {"gameGuid", ToJson(sheet.game)},
                {"competitionId", ToJson(competition)},
                {"page", 0},
                {"pages", 1},
                {"lineCount", 0},
                {"lines", Json::array()},
                {"role", "spectator"},
                {"scenarioId", 2},
                {"roomType", 0},
                {"roomId", 7},
                {"startedAtUtc", "2026-01-02T20:00:00Z"},
                {"gameplayEndedAtUtc", "2026-01-02T21:00:00Z"},
                {"players", ToJson(board.Players)}};
    }
    /// Lets time pass in which the room is asked and answers.
    void Watch(double seconds) {
        const double end = Time::Real() + seconds;
        Expect("time to pass", [end] { return Time::Real() >= end; });
    }
    qsizetype Asked(const char* operation) const { return asked.count(operation); }

    QStringList asked;
    QUuid competition = SampleCompetition;
    bool isCompetition = true;
    bool hasResult = false;
    bool isNarrated = false;
};

TEST_F(RoomCompetitionTest, TheSheetOpensByItselfOnceTheResultWasTold) {
    SitDown();
    Watch(5);
    EXPECT_FALSE(Bridge().HasJudging(sheet.game));
    isNarrated = true;
    Reach("finalizeJudging");
    EXPECT_TRUE(Bridge().HasJudging(sheet.game));
    Key(Qt::Key_Back);
    Watch(5);
    EXPECT_FALSE(Bridge().HasJudging(sheet.game)) << "it opens by itself once";

    ReachSheet();
    Click("finalizeJudging");
    Expect("the room to hear of it", [&] { return Asked("judging-changed") == 1; });
    sheet.state = "ResultResolved";
    Expect("the sheet to close", [&] { return !Bridge().HasJudging(sheet.game); });
    Watch(5);
    EXPECT_EQ(Asked("judging-changed"), 1);

    ServerAccount().profile.Gem = 4321;
    sheet.state = "Settled";
    Expect("the prize in the balance", [] { return GameState::instance->CashUserData->Gem == 4321; });
}

TEST_F(RoomCompetitionTest, WhoeverHasLeftAfterTheGameSeesThePrizeToo) {
    SitDown();
    driver.StartGame();
    // As after a new start of the client, no lobby link stands beside the game.
    Network().LeftRoomAndEndServer();
    Network().BackToLastGame();
    driver.Settle();
    driver.Push({"gst^[0,4]", "gfn^"});
    Network().LeftRoom();
    // The judges take their minute.
    Watch(60);
    ServerAccount().profile.Gem = 4321;
    Expect("the prize in the balance", [] { return GameState::instance->CashUserData->Gem == 4321; });
}

TEST_F(RoomCompetitionTest, TheRoomsResultIsReadOnceAndKept) {
    SitDown();
    sheet.state = "AwaitingJudging";
    hasResult = true;
    Expect("the result", [&] { return Bridge().TryLocal(Account(), sheet.game).has_value(); });
    EXPECT_EQ(Bridge().TryLocal(Account(), sheet.game)->Board.Players.size(), board.Players.size());
    Watch(5);
    EXPECT_EQ(Asked("local-result"), 1);
    // The prizes get their names from it.
    Https().SetFault("games/", Fault::Status(404));
    awards = {{{"rank", 1}, {"recipientUserId", 3}, {"diamonds", 5}, {"grantState", "Pending"}}};
    OpenAwards();
    ExpectText(board.Find(3)->Name);

    // So do the candidates, since the judges do not wait for the backend's report.
    sheet.state = "Judging";
    isNarrated = true;
    Reach("finalizeJudging");
    Expect("the candidates' names", [&] { return FindShown("finalizeJudging")->isEnabled(); });
}

TEST_F(RoomCompetitionTest, ThePlayerMayLeaveWhileTheRoomsAnswerArrives) {
    SitDown();
    Expect("the stage", [&] { return Asked("competition-state") > 0; });
    driver.Settle();
    hasResult = true;
    Expect("the next question", [&] { return Asked("competition-state") > 1; });
    const Link& link = *Network().roomConnection;
    const Local::Peer& room = *driver.Room().Peers().first();
    for (; link.FrameCounts().handled < room.framesSent; MainThread::RunArrivals())
        QCoreApplication::processEvents();
    // The answer is still on its way to whoever has asked.
    MainThread::RunPosted();
    MainThread::RunPosted();
    Network().LeftRoom();
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    while (MainThread::RunPosted())
        continue;
    EXPECT_EQ(Asked("local-result"), 0);
}

TEST_F(RoomCompetitionTest, AnOrdinaryRoomIsAskedOnce) {
    isCompetition = false;
    SitDown();
    Expect("the question", [&] { return Asked("competition-state") == 1; });
    driver.Settle();
    asked.clear();
    Watch(10);
    EXPECT_EQ(Asked("competition-state"), 0);
    driver.Cut();
    driver.Reconnect();
    Expect("the question again", [&] { return Asked("competition-state") == 1; });
}

TEST_F(RoomCompetitionTest, WhatIsNotOfThisGameChangesNothing) {
    SitDown();
    Expect("the stage", [&] { return Asked("competition-state") > 0; });
    Watch(1);
    competition = QUuid::createUuid();
    isNarrated = true;
    Watch(5);
    EXPECT_FALSE(Bridge().HasJudging(sheet.game));
    competition = SampleCompetition;
    const LobbyReply pushed{.Version = 1,
                            .RequestId = QUuid::createUuid(),
                            .Operation = "competition-stage",
                            .Code = "Ok",
                            .Data = Stage()};
    driver.Room().Broadcast(Packet(pushed));
    Reach("finalizeJudging");
}

} // namespace
} // namespace Dravelin::Competitions
