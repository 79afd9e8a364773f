#include "competitions/prizes/PublicLobbyPanel.h"
#include "competitions/lobby/PublicLobbyBridge.h"
#include "core/storage/Preferences.h"
#include "localserver/competitions/PrizeLedger.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Lobby.h"
#include "localserver/rooms/Room.h"
#include "rooms/create/CreatRoomManager.h"
#include "rooms/create/ScenarioCreationTimingUi.h"
#include "settings/GameState.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin::Competitions {
namespace {

using Fault = Local::CompetitionDesk::Fault;

/// The client on the page that makes a room, or in the lobby of one with prizes.
class PublicLobbyPanelTest : public RoomsClient {
public:
    PublicLobbyPanelTest() {
        ServerAccount().profile.Gem = 10'000;
        LaunchToRoomList();
        Expect("competitions", [&] { return Bridge().isPublicEnabled; });
        Tap("newRoom");
        Reach("createRoom");
        Expect("what a competition needs", [] {
            const auto scenario = NewScenariosClient::ScenarioCreationTimingUi::TryContext();
            return CreatRoomManager::instance->ChosenName() && scenario.configured && scenario.error.isEmpty();
        });
    }

    static PublicLobbyBridge& Bridge() { return *PublicLobbyBridge::Active; }
    static PublicLobbyPanel& Panel() { return Bridge().Window(); }
    Local::CompetitionDesk& Desk() { return servers->Get<Local::CompetitionDesk>(); }
    int Gems() { return ServerAccount().profile.Gem; }

    /// Presses, and waits for what the press began.
    void Do(const QString& button) {
        Click(button);
        Expect("the end of " + button, [&] { return !Panel().working; });
    }
    void OpenPrizes() {
        Tap("publicRoom");
        Reach("lobbyPrimary");
    }
    /// A room with one prize of 2000 gems, whose creation is on its way.
    void Create() {
        OpenPrizes();
        Fill("prizeDiamonds", "2000");
        Do("lobbyPrimary");
        Click("lobbyPrimary");
        Click("createRoom");
    }
    /// From there into the lobby of the room, and to its prizes.
    void EnterRoom() {
        Expect("the room", [&] { return !FindShown("createRoom"); });
        Tap(Button("connectRoom", *Games().Rooms().last()));
        Tap("roomPrizes");
        Reach("prizeList");
    }
    /// A part of the first prize.
    QQuickItem* First(const QString& part) { return findElement(FindShown("prize1"), part); }
    Local::Preparation& OnServer() { return servers->Get<Local::PrizeLedger>().All().last(); }
    static const QList<PublicPrizeRow>& Prizes() { return Panel().Prizes()->Records(); }
};

TEST_F(PublicLobbyPanelTest, ThePriceIsThatOfWhatIsOnScreen) {
    Look("create-room-kinds");
    OpenPrizes();
    Do("lobbyPrimary");
    EXPECT_EQ(Panel().status, PublicPrizeDraft::Error("DiamondPrizeBelowMinimum"));

    Fill("prizeDiamonds", "۲۰۰۰");
    Do("lobbyPrimary");
    EXPECT_TRUE(Panel().status.contains("2000"));
    EXPECT_TRUE(Panel().hasQuote);
    Look("prizes-quoted");

    // The field keeps the focus, and nothing but letters tells of the change.
    Type("5");
    EXPECT_FALSE(Panel().hasQuote);
    Do("lobbyPrimary");
    EXPECT_TRUE(Panel().status.contains("20005")) << Panel().status.toStdString();

    // A window that was closed meanwhile holds up the next one as little as its late answer changes it.
    Type("1");
    Desk().SetFault("prepare", Fault::Late());
    Click("lobbyPrimary");
    ASSERT_TRUE(WaitFor([&] { return Desk().CountOf("prepare") == 3; }));
    Key(Qt::Key_Back);
    Tap("configureKind");
    EXPECT_FALSE(Panel().working);
    Fill("prizeDiamonds", "3000");
    Do("lobbyPrimary");
    Desk().ReleaseLateAnswers();
    driver.Settle();
    EXPECT_TRUE(Panel().status.contains("3000")) << Panel().status.toStdString();
    Click("lobbyPrimary");
    EXPECT_EQ(textOf(Reach("totalPrice")), "3000");
}

TEST_F(PublicLobbyPanelTest, APrizeGetsItsCardAndItsRank) {
    OpenPrizes();
    Click("addPrize");
    Click(First("prizeType"));
    EXPECT_EQ(Prizes()[0].typeName, "کارت و الماس");
    Look("prizes-two");

    Click(First("prizeCard"));
    Expect("the cards", [&] { return Panel().choosing && !Panel().working; });
    Look("prizes-cards");
    EXPECT_FALSE(FindShown("previousCards")->isEnabled());
    Do("nextCards");
    EXPECT_FALSE(FindShown("nextCards")->isEnabled());
    const PublicCardRow card = Panel().Cards()->Records().first();
    Click("card" + QString::number(card.id));
    EXPECT_EQ(Prizes()[0].cardName, card.name);
    Fill("prizeTitle", "قهرمان شب");
    Look("prizes-card-chosen");

    // The press ends the typing first.
    Click(First("prizeDown"));
    EXPECT_EQ(Prizes()[1].title, "قهرمان شب");
    EXPECT_EQ(Prizes()[1].cardName, card.name);
    Fill("prizeDiamonds", "1,5");
    Click(First("prizeRemove"));
    EXPECT_EQ(Prizes().size(), 2) << "first the amount must be one";
    EXPECT_EQ(textOf(FindShown("prizeDiamonds")), "1");
    Click("prizeRemove");
    EXPECT_EQ(Prizes().size(), 1);
}

TEST_F(PublicLobbyPanelTest, AnEditIsPaidOnceAlsoWhenTheReloadAfterItFails) {
    Create();
    EnterRoom();
    Look("prizes-lobby");
    EXPECT_EQ(Gems(), 8000);
    Fill("prizeDiamonds", "2500");
    Do("lobbyPrimary");
    EXPECT_TRUE(Panel().status.contains("برداشت اختلاف: 500")) << Panel().status.toStdString();
    Desk().SetFault("prizes", Fault::Refused("Unavailable"));
    Do("lobbyPrimary");
    EXPECT_EQ(Gems(), 7500);
    EXPECT_FALSE(Panel().hasQuote);

    Do("lobbySecondary");
    EXPECT_EQ(Prizes()[0].diamonds, 2500);
    Do("lobbyPrimary");
    EXPECT_TRUE(Panel().status.contains("بدون تغییر هزینه")) << Panel().status.toStdString();

    DoubleClick(centreOf(Reach("cancelCompetition")));
    EXPECT_TRUE(Panel().confirmsCancel && !Panel().working) << "it asks first";
    Do("cancelCompetition");
    EXPECT_EQ(Gems(), 10'000);
    EXPECT_TRUE(Shows("رقابت لغو شد") && !Shows("این اتاق حذف شد!"));
    Look("prizes-settled");
}

TEST_F(PublicLobbyPanelTest, WhoDeletesTheRoomReadsWhatBecomesOfItsGems) {
    Create();
    Expect("the room", [&] { return !FindShown("createRoom"); });
    Tap(Button("deleteRoom", *Games().Rooms().last()));
    EXPECT_TRUE(Shows("الماس‌های جوایز به سازنده‌اش برمی‌گردد"));
    Look("prizes-delete-room");

    Network().rooms.last().phase = Phase::Resault;
    Network().DeleteRoom(Network().rooms.last().roomIdentity);
    EXPECT_FALSE(Shows("الماس‌های جوایز")) << "somebody has won them";
}

TEST_F(PublicLobbyPanelTest, TheWindowEndsWithTheConnection) {
    OpenPrizes();
    Fill("prizeDiamonds", "2000");
    Desk().SetFault("prepare", Fault::Dropped());
    Click("lobbyPrimary");
    EXPECT_TRUE(Panel().working);
    Games().LobbyServer().Peers().first()->Close();
    Expect("the end of the window", [&] { return !FindShown("lobbyPrimary"); });
    EXPECT_FALSE(Panel().working);
    EXPECT_EQ(textOf(Reach("totalPrice")), "10") << "what an ordinary room costs";
}

TEST_F(PublicLobbyPanelTest, AChangeElsewhereIsSeen) {
    Create();
    EnterRoom();
    Fill("prizeDiamonds", "2500");
    Do("lobbyPrimary");
    ++OnServer().prizeVersion;
    Expect("the news", [&] { return !Panel().hasQuote; });
    EXPECT_TRUE(Panel().status.endsWith("تازه‌سازی کنید."));
    EXPECT_EQ(Prizes()[0].diamonds, 2500) << "what the player has typed stays";

    // It is said once, and takes nothing from a player who is about to confirm.
    Do("lobbyPrimary");
    EXPECT_EQ(Panel().status, PublicPrizeDraft::Error("PrizeVersionConflict"));
    Click("cancelCompetition");
    const int looks = Desk().CountOf("info");
    Expect("another look at the room", [&] { return Desk().CountOf("info") == looks + 2; });
    EXPECT_TRUE(Panel().confirmsCancel);
    EXPECT_EQ(Panel().status, PublicPrizeDraft::Error("PrizeVersionConflict"));

    // Nothing is lost where nothing can be typed.
    Panel().Close();
    OnServer().payer = 0;
    PassNotice();
    Advance(5, 0.5);
    Tap("roomPrizes");
    Reach("prizeList");
    EXPECT_FALSE(FindShown("prizeDiamonds"));
    EXPECT_FALSE(FindShown("cancelCompetition"));
    Do("lobbyPrimary");
    EXPECT_TRUE(Panel().status.startsWith("پیش‌نیازها تأیید شدند")) << Panel().status.toStdString();
    OnServer().prizes = {
        {.rank = 1, .prizeType = Local::Prize::CardAndGems, .cardId = 101, .diamonds = 3000, .title = "قهرمان"},
        {.rank = 2, .diamonds = 40}};
    ++OnServer().prizeVersion;
    Expect("the new prizes", [&] { return Prizes().size() == 2; });
    Look("prizes-of-others");
}

TEST_F(PublicLobbyPanelTest, ALostAnswerIsFollowedUntilItsOutcomeIsKnown) {
    Desk().SetFault("create", Fault::Dropped());
    Create();
    Expect("the pending view", [&] { return Panel().hasOperation; });
    EXPECT_EQ(Panel().status, PublicPrizeDraft::Error("Pending"));
    Look("prizes-pending");
    Do("lobbyPrimary");
    EXPECT_TRUE(Panel().hasOperation);
    Click("cancelCompetition");
    Do("cancelCompetition");
    EXPECT_FALSE(Panel().hasOperation);
    EXPECT_EQ(Gems(), 10'000);
    Look("prizes-nothing-pending");
}

TEST_F(PublicLobbyPanelTest, AnOpenOperationIsShownToWhomItHoldsUp) {
    Create();
    EnterRoom();
    const auto edit = [&](const QString& gems) {
        Fill("prizeDiamonds", gems);
        Do("lobbyPrimary");
        Do("lobbyPrimary");
    };
    Desk().SetFault("edit-commit", Fault::Dropped());
    edit("2500");
    EXPECT_TRUE(Panel().hasOperation);
    Key(Qt::Key_Back);
    Tap("roomPrizes");
    Reach("prizeList");
    edit("3000");
    EXPECT_EQ(Panel().view, PublicLobbyPanel::Pending);
}

TEST_F(PublicLobbyPanelTest, ACancelledRoomIsFollowedUntilItsRefund) {
    Games().isStrict = true;
    Create();
    EnterRoom();
    Click("cancelCompetition");
    Do("cancelCompetition");
    Reach("newRoom");
    EXPECT_TRUE(Panel().IsActive() && Panel().hasOperation);
    EXPECT_EQ(Gems(), 8000);
    Expect("the refund", [&] { return Gems() == 10'000; });
    Do("lobbyPrimary");
    EXPECT_FALSE(Panel().hasOperation);
    Expect("the balance", [] { return GameState::instance->CashUserData->Gem == 10'000; });
}

TEST_F(PublicLobbyPanelTest, AnUnreadableRecordLeavesOnlyOrdinaryRooms) {
    const int user = ServerAccount().profile.ID;
    Preferences::Device().Set(OperationKey("Zentar.PublicLobby.Pending.v1.", Bridge().ServerId, user),
                              QString("rubbish"), Preferences::Enciphered);
    Bridge().Money.Bind(Bridge().ServerId, user);
    Bridge().RefreshKind();
    Look("create-room-unreadable");
    EXPECT_FALSE(FindShown("publicRoom")->isEnabled());
    Click("pendingKind");
    Reach("lobbyPrimary");
    Look("prizes-unreadable");
    EXPECT_FALSE(FindShown("lobbyPrimary")->isEnabled());
    EXPECT_FALSE(FindShown("lobbySecondary"));
    Key(Qt::Key_Back);
    Click("createRoom");
    Expect("the room", [&] { return !Games().Rooms().isEmpty(); });
}

} // namespace
} // namespace Dravelin::Competitions
