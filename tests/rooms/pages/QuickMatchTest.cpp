#include "account/CustomizationSessionCoordinator.h"
#include "account/ShopCatalogPolicy.h"
#include "assets/AssetDeliveryOptions.h"
#include "core/Setting.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Matchmaker.h"
#include "localserver/rooms/Room.h"
#include "net/MatchMakerConnection.h"
#include "protocol/rooms/MatchmakerSettings.h"
#include "rooms/match/MatchmakerManager.h"
#include "services/hub/ServiceHub.h"
#include "settings/Dal.h"
#include "settings/GameState.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin {
namespace {

class QuickMatchTest : public RoomsClient {
public:
    void Search() {
        Tap("quickMatch");
        Tap("quickMatch1");
    }
    static MatchmakerManager& Panel() { return *MatchmakerManager::instance; }
};

TEST_F(QuickMatchTest, StartsWithExactlyThePriceAndJoinsOnceHoweverOftenAsked) {
    LaunchToMainPage();
    GameState::instance->baseINFO.KeyMatchmaker = 3;
    GameState::instance->CashUserData->Key = 2;
    Search();
    EXPECT_TRUE(Shows("کلید کافی ندارید!"));
    EXPECT_FALSE(Panel().IsActive());

    int connections = 0;
    const QObject context;
    QObject::connect(Network().roomEvents, &RoomEvents::roomChosen, &context, [&] { ++connections; });
    GameState::instance->CashUserData->Key = 3;
    Search();
    Panel().ConnectToMatchmaker(GameMode::Mozakere);
    Panel().ConnectToMatchmaker(GameMode::Mozakere);
    Expect("a seat", [] { return Network().isJoined(); });
    Advance(4);

    EXPECT_EQ(connections, 1);
    const Local::Room& room = *Games().Rooms().first();
    EXPECT_EQ(room.Record().SenarioIndex, GameMode::Mozakere);
    EXPECT_EQ(Network().gameType, GameType::MatchMaker);
    EXPECT_EQ(Network().PasswordRoom, room.Plan().password);
    EXPECT_EQ(Dal::GetServerModel()->ServerPort, room.Port());
    EXPECT_EQ(Dal::GetServerModel()->VoipBitrate, 16'000);
}

TEST_F(QuickMatchTest, AnOfferOnItsWayIsIgnoredAfterLeaving) {
    LaunchToMainPage();
    const Local::Room& room = OpenRoom({.record = {.name = "offered"}});
    Search();
    ExpectText("پیدا کردن یک اتاق");
    const RoomServerRecived offer{.ID = room.Record().id, .IP = Local::FrameServer::Address, .Port = room.Port()};
    Games().MatchmakerServer().Peers().first()->Send(offer.ToMessage());
    Panel().LeftFromMatchmaker();

    Expect("the link's end", [&] { return Games().MatchmakerServer().Peers().isEmpty(); });
    Advance(5);
    EXPECT_FALSE(Network().roomConnection);
    EXPECT_FALSE(Network().isRuning);
    EXPECT_FALSE(Panel().IsActive());
}

TEST_F(QuickMatchTest, AHostWithoutAnAddressLeavesThePanelUpForAnotherTry) {
    LaunchToMainPage();
    const QString host = std::exchange(Setting<MatchmakerSettings>().server, "no such host");
    Search();
    Reach("retryMatch");
    Look("quick-match-failed");
    Setting<MatchmakerSettings>().server = host;
    Click("retryMatch");
    Expect("a seat", [] { return Network().isJoined(); });
}

TEST_F(QuickMatchTest, ARoomThatRefusesTheJoinSendsThePlayerBackToTheMainPage) {
    LaunchToMainPage();
    const Local::Room& full = OpenRoom({.record = {.name = "full", .MaxUser = 10}}, 10);
    Search();
    ExpectText("پیدا کردن یک اتاق");
    const RoomServerRecived offer{.ID = full.Record().id, .IP = Local::FrameServer::Address, .Port = full.Port()};
    Games().MatchmakerServer().Peers().first()->Send(offer.ToMessage());

    Expect("the panel's end", [] { return !Panel().IsActive(); });
    EXPECT_FALSE(Network().roomConnection);
    ReachMainPage();
}

TEST_F(QuickMatchTest, WithoutDeliveredArtNobodyIsLeftWithoutASeatOrAWord) {
    Setting<AssetDeliveryOptions>().Enabled = false;
    LaunchToMainPage();
    Search();
    EXPECT_TRUE(Shows("بازی سریع در دسترس نیست."));
    EXPECT_FALSE(Panel().IsActive());

    // Art that should be there, but is not.
    Setting<AssetDeliveryOptions>().Enabled = true;
    const QObject context;
    bool hasLeft = false;
    QObject::connect(Network().roomEvents, &RoomEvents::left, &context, [&] { hasLeft = true; });
    Search();
    Expect("the end of the offered room", [&] { return hasLeft; });
    EXPECT_TRUE(Shows("اطلاعات شخصی‌سازی هنوز آماده نیست"));
    EXPECT_FALSE(Panel().IsActive());
    ReachMainPage();
}

TEST_F(QuickMatchTest, AMatchHasTheOwnedItemsReadAgainThatFailedAfterAChange) {
    LaunchToMainPage();
    CustomizationSessionCoordinator& items = *ServiceHub::Instance->Customization();
    Https().SetFault("user-customizations/users/", Local::Fault::Status(503), 1);
    Await(items.SetOwnedActiveAsync(items.Session(), CustomizationGroup::Frame, 0, true));
    Search();
    Expect("a seat", [] { return Network().isJoined(); });
}

TEST_F(QuickMatchTest, TheLinkOfASearchEndsWithTheScene) {
    LaunchToMainPage();
    Search();
    const QPointer link = Panel().matchMakerConnection;
    ASSERT_TRUE(link);
    stage->ShowScene(nullptr);
    EXPECT_FALSE(link);
}

TEST_F(QuickMatchTest, EachPictureFadesInStandsAndMakesWayForTheNext) {
    LaunchToMainPage();
    Games().MatchmakerServer().intercept = [](Local::Peer&, const QString&) { return true; };
    Search();
    const int first = Panel().CurentImage;
    for (const auto [time, opacity] : {std::pair(0.24, 0.48), {3.4, 1}, {3.6, 0.1}}) {
        Advance(time - Panel().TimeImage);
        EXPECT_NEAR(Panel().imgMatchmaker->opacity(), opacity, 0.05) << time;
        EXPECT_EQ(Panel().CurentImage, first);
    }
    Advance(0.5);
    EXPECT_EQ(valueOf(Panel().imgMatchmaker, "role"), (first + 1) % 10);
}

} // namespace
} // namespace Dravelin
