#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Lobby.h"
#include "localserver/rooms/Matchmaker.h"
#include "localserver/rooms/Room.h"
#include "net/MatchMakerConnection.h"
#include "settings/Dal.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "tests/support/net/RoomTest.h"
#include "ui/dialogs/ConfirmManager.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class LobbyLink : public RoomTest {
public:
    LobbyLink() {
        LoadNetworkScene(R"(
            Item { id: home; objectName: "home"; visible: false }
            Item { id: list; objectName: "list"; Page { closedBy: Page.RoomEntry } }
            Item { objectName: "table"; visible: false }
            ServiceHub {}
            MorvaneService {}
            ConfirmPanel { id: question }
            References {
                target: UIManager.instance
                property Item panelMain: home
                property Item panelRooms: list
                property QtObject confirmManager: question.manager
            })",
                         "import Dravelin.Services");
        servers->baseInfo = {.KeyMatchmaker = 2, .GemCreateRoom = 10, .GemRoom = 5};
    }

    void Order(int nameId) {
        Network().SendCreateRoom(Message::CreateMessageCreateRoom("name", "player", GameMode::Jack, false, "key", "me",
                                                                  GameType::CustomRoom, 1, 0, 2, 21, 22, 23, 24, 25, 26,
                                                                  27, 28, 0, false, false, nameId, false));
        EXPECT_TRUE(UIManager::instance->GetLoaderVisible());
    }
    void Create(int nameId) {
        Order(nameId);
        EXPECT_TRUE(WaitFor([] { return !UIManager::instance->GetLoaderVisible(); }));
        room.Settle();
    }
};

TEST_F(LobbyLink, KnowsTheRoomsAndFollowsTheirChanges) {
    room.SignIn(3);
    room.OpenRoom({});
    room.OpenLobby();
    EXPECT_EQ(Network().AccType, 3);
    room.Room().SeatSimulated();
    room.Settle();
    ASSERT_THAT(Network().rooms, ElementsAre(room.Room().Record()));
    EXPECT_EQ(Network().rooms[0].userCount, 4);
}

TEST_F(LobbyLink, ADamagedRecordCostsThatRoom) {
    room.OpenLobby();
    const RoomDefenation good{.name = "good", .TcpPort = 1};
    Games().LobbyServer().Broadcast(Message::Create(MessageType::RoomList, "a|b", good.ToText()));
    room.Settle();
    EXPECT_THAT(Network().rooms, ElementsAre(good));
}

TEST_F(LobbyLink, CreatesARoomAndPaysForIt) {
    room.OpenLobby();
    const int gems = GameState::instance->CashUserData->Gem;
    Create(99);
    EXPECT_TRUE(Shows("مورد تایید قرار نگرفته"));
    Create(1);
    EXPECT_TRUE(Shows("با موفقیت ساخته شد"));
    Create(1);
    EXPECT_TRUE(Shows("تکراری است"));

    EXPECT_EQ(GameState::instance->CashUserData->Gem, gems - 15);
    EXPECT_EQ(servers->Accounts().Ready().profile.Gem, gems - 15);
    ASSERT_EQ(Network().rooms.size(), 1);
    EXPECT_FALSE(Network().rooms[0].IsPublic);
    EXPECT_EQ(Games().Rooms()[0]->Plan().clocks.timeNightCity, 28'000);
}

TEST_F(LobbyLink, ARoomWhoseAnswerGotLostIsToldByTheListAndPaidForOnTheScreen) {
    room.OpenLobby();
    int made = 0;
    QObject::connect(Network().lobbyEvents, &LobbyEvents::roomCreated, [&] { ++made; });
    const auto knowsTheGems = [&] {
        return GameState::instance->CashUserData->Gem == servers->Accounts().Ready().profile.Gem;
    };
    const auto comeBack = [&] {
        ASSERT_TRUE(WaitFor([] { return Network().LobbyState() == LinkState::Reconnecting; }));
        EXPECT_FALSE(UIManager::instance->GetLoaderVisible());
        EXPECT_TRUE(Shows("پاسخی از سرور نرسید"));
        ASSERT_TRUE(RunUntil([] { return Network().LobbyState() == LinkState::Accepted; }));
        room.Settle();
        EXPECT_TRUE(RunUntil(knowsTheGems));
    };
    Order(1);
    Games().LobbyServer().CutAll();
    comeBack();
    EXPECT_EQ(made, 0);

    for (Local::Peer* peer : Games().LobbyServer().Peers())
        peer->CutAfter(1);
    Order(1);
    comeBack();
    EXPECT_EQ(Games().Rooms().size(), 1);
    EXPECT_TRUE(Shows("با موفقیت ساخته شد"));
    EXPECT_EQ(made, 1);

    // This one has come twice.
    Games().LobbyServer().Broadcast(Message::Create(MessageType::CreateRoomResault, 1, 20));
    room.Settle();
    EXPECT_TRUE(RunUntil(knowsTheGems));
    EXPECT_EQ(made, 1);
}

TEST_F(LobbyLink, TheLoaderIsUpWhileANewRoomWaitsForAnotherPurchase) {
    room.OpenLobby();
    GemTurn purchase;
    WithGemTurn([&](GemTurn turn) { purchase = std::move(turn); });
    Network().BeginWait();
    Order(1);
    Network().EndWait();
    EXPECT_TRUE(UIManager::instance->GetLoaderVisible()) << "only the other wait has ended";
    purchase.reset();
    EXPECT_TRUE(WaitFor([] { return !UIManager::instance->GetLoaderVisible(); }));
    room.Settle();
    EXPECT_TRUE(Shows("با موفقیت ساخته شد"));
}

TEST_F(LobbyLink, RemovesOnlyAnOwnRoomAndOnlyAfterConfirmation) {
    const QUuid foreign = room.OpenRoom({}).Record().roomIdentity;
    const QUuid own = room.OpenRoom({.isOwn = true}).Record().roomIdentity;
    room.OpenLobby();
    const auto remove = [&](const QUuid& identity, auto answer) {
        Network().DeleteRoom(identity);
        EXPECT_TRUE(Shows("کافه نادری") && Shows("3\u00A0نفر در آن نشسته‌اند"));
        std::invoke(answer, *UIManager::instance->confirmManager);
        room.Settle();
        return Network().rooms.size();
    };
    EXPECT_EQ(remove(own, &ConfirmManager::No), 2);
    EXPECT_EQ(remove(foreign, &ConfirmManager::Yes), 2);
    EXPECT_TRUE(Shows("دسترسی برای انجام این کار را ندارید"));
    EXPECT_EQ(remove(own, &ConfirmManager::Yes), 1);
}

TEST_F(LobbyLink, ComesBackAfterASecondAndAsksForTheRoomsAgain) {
    room.OpenLobby();
    Games().LobbyServer().CutAll();
    ASSERT_TRUE(WaitFor([] { return Network().LobbyState() == LinkState::Reconnecting; }));
    room.OpenRoom({});
    const double dropped = Time::Real();
    ASSERT_TRUE(RunUntil([] { return Network().LobbyState() == LinkState::Accepted; }));
    EXPECT_NEAR(Time::Real() - dropped, 1, 0.05);
    room.Settle();
    EXPECT_EQ(Network().rooms.size(), 1);
}

TEST_F(LobbyLink, LeavingARoomLeadsToTheListOrWithoutALobbyToTheMainPage) {
    const auto sitAndLeave = [&] {
        room.SitDown();
        Network().ShowPhaseUI(findElement(stage->Scene(), "table"));
        EXPECT_FALSE(FindShown("list"));
        Network().LeftRoom();
        EXPECT_FALSE(FindShown("table"));
        EXPECT_TRUE(WaitFor([&] { return !room.Room().MemberNamed("player"); }));
    };
    room.OpenLobby();
    sitAndLeave();
    EXPECT_TRUE(FindShown("list") && Network().isRuning);

    Network().end();
    sitAndLeave();
    EXPECT_TRUE(FindShown("home") && !FindShown("list") && !Network().isRuning);
}

TEST_F(LobbyLink, AQueuedActionMayQueueAnotherOrEmptyTheQueue) {
    QList<int> ran;
    Network().AddToMainThread([&] {
        Network().LeftRoomAndEndServer();
        Network().AddToMainThread([&] { ran.append(2); });
    });
    Network().AddToMainThread([&] { ran.append(1); });
    Frames(2);
    EXPECT_THAT(ran, ElementsAre(2));
}

class QuickMatch : public LobbyLink {
public:
    QuickMatch() {
        room.SignIn();
        Network().gameMode = GameMode::Bazpors;
        QObject::connect(link.get(), &MatchMakerConnection::statusChanged,
                         [this](const QString& text) { status.append(text); });
        QObject::connect(link.get(), &MatchMakerConnection::OnServerSayJoinToRoom,
                         [this](const RoomServerRecived& room) {
                             offers.append(room);
                             link.reset();
                         });
    }

    Local::Matchmaker& matchmaker = Games().MatchmakerServer();
    std::unique_ptr<MatchMakerConnection> link = std::make_unique<MatchMakerConnection>("127.0.0.1", matchmaker.Port());
    QStringList status;
    QList<RoomServerRecived> offers;
};

TEST_F(QuickMatch, LeadsToASeatInARoomOfTheScenario) {
    link->Start();
    ASSERT_TRUE(RunUntil([&] { return !offers.isEmpty(); }));
    EXPECT_EQ(status.size(), 4);

    const RoomServerRecived offer = offers[0];
    QObject::connect(Network().roomEvents, &RoomEvents::matchRoomAuthenticated,
                     [&] { Network().JoinRoom(offer.ID, offer.Password); });
    Network().ConnectToRoom(GameType::MatchMaker, {.id = offer.ID, .IP = offer.IP, .Port = offer.Port});
    ASSERT_TRUE(RunUntil([] { return Network().isJoined() && Network().users.size() == 12; }));
    Local::Room& offered = *Games().Rooms()[0];
    EXPECT_EQ(offered.Record().SenarioIndex, GameMode::Bazpors);

    Games().RemoveRoom(offered);
    EXPECT_TRUE(WaitFor([] { return !Network().roomConnection; }));
}

TEST_F(QuickMatch, ARefusalEndsIt) {
    Dal::SetTokenDB("stolen");
    bool hasFailed = false;
    QObject::connect(link.get(), &MatchMakerConnection::failed, [&] { hasFailed = true; });
    link->Start();
    ASSERT_TRUE(WaitFor([&] { return hasFailed; }));
    Advance(3);
    EXPECT_EQ(link->State(), LinkState::Ended);
}

TEST_F(QuickMatch, AnOfferOnItsWayIsIgnoredAfterTheEnd) {
    link->Start();
    ASSERT_TRUE(WaitFor([&] { return link->isAuthenticated; }));
    matchmaker.Peers()[0]->Send(RoomServerRecived{.Port = 1}.ToMessage());
    link->End();
    ASSERT_TRUE(WaitFor([&] { return matchmaker.Peers().isEmpty(); }));
    Frames();
    EXPECT_THAT(offers, IsEmpty());
}

} // namespace
} // namespace Dravelin
