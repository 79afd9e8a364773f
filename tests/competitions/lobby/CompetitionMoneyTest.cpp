#include "api/GemTurn.h"
#include "app/startup/GameManager.h"
#include "competitions/lobby/PublicLobbyBridge.h"
#include "competitions/prizes/PublicLobbyPanel.h"
#include "core/storage/Preferences.h"
#include "localserver/backend/SampleData.h"
#include "localserver/competitions/CompetitionDesk.h"
#include "localserver/ranking/RankingService.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Lobby.h"
#include "localserver/rooms/Room.h"
#include "rooms/create/CreatRoomManager.h"
#include "rooms/create/ScenarioCreationTimingUi.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "tests/support/walk/RoomsClient.h"
#include "tests/support/walk/SecondClient.h"

#include <csignal>
#include <sys/resource.h>

namespace Dravelin::Competitions {
namespace {

namespace ScenarioCreationTimingUi = NewScenariosClient::ScenarioCreationTimingUi;
using Fault = Local::CompetitionDesk::Fault;

/// Makes, edits and cancels competitions whose requests or answers get lost while the client ends.
class CompetitionMoneyTest : public RoomsClient {
public:
    static constexpr int StartingGems = 10'000;
    static constexpr int Pool = 1500;

    CompetitionMoneyTest() { ServerAccount().profile.Gem = StartingGems; }

    static PublicLobbyBridge& Bridge() { return *PublicLobbyBridge::Active; }
    static MoneyOperations& Money() { return Bridge().Money; }
    Local::CompetitionDesk& Desk() { return servers->Get<Local::CompetitionDesk>(); }
    int Gems() { return ServerAccount().profile.Gem; }

    void EnterLobby() {
        Tap("rooms");
        Tap("enterServer:" + Local::SampleData::Servers(0, 0).first().ServerName);
        Reach("newRoom");
        Expect("what the lobby offers", [] { return Bridge().ServerId > 0; });
    }
    void ExpectScenario() {
        Expect("the scenario", [] {
            const auto scenario = ScenarioCreationTimingUi::TryContext();
            return scenario.configured && scenario.error.isEmpty();
        });
    }
    void OpenCreatePage() {
        Tap("newRoom");
        Reach("createRoom");
        Expect("a name", [] { return CreatRoomManager::instance->ChosenName(); });
        ExpectScenario();
    }
    void Launch() {
        LaunchToMainPage();
        EnterLobby();
        OpenCreatePage();
    }
    /// As after a crash, once the server has the request.
    void EndClientAfter(const QString& operation, int count = 1) {
        Expect(operation, [&] { return Desk().CountOf(operation) >= count; });
        if (operation != "official-create")
            EXPECT_FALSE(NextGemTurn().IsDone()) << "No other call may move gems before the answer.";
        driver.Settle();
        Restart();
        ClientWalk::Launch();
        ReachMainPage();
        EnterLobby();
    }

    static PublicPrizeDraft Prizes(int gems) { return {.Prizes = {{.Diamonds = gems}}}; }
    void Quote() {
        Bridge().Select(true);
        Await(Bridge().Creation.Quote(Prizes(Pool)));
        Bridge().Window().Close();
        Frames();
    }
    /// Gives the preparation's id.
    QUuid MakeRoom() {
        Quote();
        Click("createRoom");
        Expect("the room", [&] { return !FindShown("createRoom") && !Room().isNull(); });
        return FromJson<QUuid>(Await(Bridge().Client.Ask("info", Json::object(), Room())).at("preparationId"));
    }
    /// The player's own.
    static QUuid Room() {
        const auto& rooms = Network().rooms;
        const auto own = std::ranges::find(rooms, Local::AccountStore::ReadyUsername, &RoomDefenation::CreatorUsername);
        return own == rooms.end() ? QUuid() : own->roomIdentity;
    }
    void CommitEdit(const QUuid& preparation, int pool) {
        const Json snapshot = Await(Bridge().Client.Ask("prizes", Json::object(), Room()));
        const Json quote = Await(Money().EditQuote(Room(), snapshot, Prizes(pool)));
        Forget(Money().CommitEdit(Room(), preparation, snapshot, quote.at("quoteId")));
    }
    void ChooseEvent() {
        Click("officialRoom");
        Tap(Local::RankingService::TitleOfOpenEvent);
        ExpectText("رویداد انتخاب شد");
        EXPECT_EQ(textOf(FindShown("totalPrice")), "0");
    }
    void MakeOfficialRoom() {
        OpenCreatePage();
        ChooseEvent();
        Click("createRoom");
    }

    void ChoosePassword() {
        Click("privateRoom");
        Fill("newRoomPassword", "رمز");
    }
    /// The page has closed with its room, and nothing of that one's password is left on it.
    void ExpectNextRoomOpen() {
        EXPECT_FALSE(FindShown("createRoom"));
        PassNotice();
        OpenCreatePage();
        EXPECT_FALSE(isChecked(FindShown("privateRoom")));
        EXPECT_EQ(textOf(CreatRoomManager::instance->txtCreatRoomPassword), "");
    }

    bool IsDone(Task<Json> answer) { return Await(std::move(answer)).value("done", false); }
    void ExpectSettled(int gems) {
        EXPECT_FALSE(Money().HasPending());
        EXPECT_FALSE(Bridge().isKindLocked);
        EXPECT_EQ(Gems(), gems);
        Expect("the balance", [&] { return GameState::instance->CashUserData->Gem == gems; });
    }
};

TEST_F(CompetitionMoneyTest, ACreationIsPaidOnceOrNotAtAll) {
    Launch();
    Quote();
    EXPECT_EQ(textOf(FindShown("totalPrice")), QString::number(Pool));
    Desk().SetFault("create", Fault::Dropped());
    Click("createRoom");
    EndClientAfter("create");
    EXPECT_TRUE(Bridge().isKindLocked);
    EXPECT_FALSE(IsDone(Money().CheckPending())) << "It may still arrive.";
    Await(Money().CancelPendingCreation());
    ExpectSettled(StartingGems);

    OpenCreatePage();
    Quote();
    Desk().SetFault("create", Fault::Lost());
    Click("createRoom");
    EndClientAfter("create", 2);
    EXPECT_TRUE(IsDone(Money().RetryPending()));
    ExpectSettled(StartingGems - Pool);
    EXPECT_EQ(Desk().CountOf("create"), 2);
}

TEST_F(CompetitionMoneyTest, ThePrizesOfANewRoomStayForTheirAccountAlone) {
    servers->Accounts().Create("sister", "secret-word", "خواهر");
    Launch();
    Quote();
    Click("configureKind");
    EXPECT_EQ(textOf(FindShown("prizeDiamonds")), QString::number(Pool));

    GameManager::instance->LogoutLocalOnly();
    Reach("login");
    SubmitLogin("sister", "secret-word");
    ReachMainPage();
    EnterLobby();
    Tap("newRoom");
    ExpectScenario();
    Tap("publicRoom");
    EXPECT_NE(textOf(Reach("prizeDiamonds")), QString::number(Pool));
}

TEST_F(CompetitionMoneyTest, ACreationOutlivesACutLink) {
    Launch();
    ChoosePassword();
    Quote();
    Desk().SetFault("create", Fault::Late());
    Click("createRoom");
    Expect("the request", [&] { return Desk().CountOf("create") == 1; });
    driver.Settle();
    Games().LobbyServer().CutAll();
    ExpectText(PublicPrizeDraft::Error("Pending"));
    Desk().ReleaseLateAnswers();
    Expect("the next connection", [] { return Bridge().isKindLocked; });
    EXPECT_TRUE(IsDone(Money().CheckPending()));
    ExpectSettled(StartingGems - Pool);
    Bridge().Window().Close();
    ExpectNextRoomOpen();
}

TEST_F(CompetitionMoneyTest, ACreationWithoutAnAnswerLetsThePlayerGoOn) {
    Launch();
    Quote();
    Desk().SetFault("create", Fault::Lost());
    Click("createRoom");
    Expect("the request", [&] { return Desk().CountOf("create") == 1; });
    Advance(16, 0.1);
    EXPECT_FALSE(UIManager::instance->GetLoaderVisible());
    EXPECT_TRUE(Bridge().Window().IsActive());
    Expect("the balance", [] { return GameState::instance->CashUserData->Gem == StartingGems - Pool; });
    EXPECT_EQ(CreatRoomManager::instance->ownGems, StartingGems - Pool) << "The page has stayed open.";
    EXPECT_TRUE(IsDone(Money().CheckPending()));
    ExpectSettled(StartingGems - Pool);
}

TEST_F(CompetitionMoneyTest, TheRefundForARemovedRoomIsSeenWheneverItComes) {
    Launch();
    Games().isStrict = true;
    MakeRoom();
    ExpectSettled(StartingGems - Pool);
    Games().RemoveRoom(*Games().Rooms().last());
    Expect("the refund", [&] { return Gems() == StartingGems; });
    ExpectSettled(StartingGems);
}

TEST_F(CompetitionMoneyTest, ACreationWaitsUntilNoOtherCallMovesGems) {
    Launch();
    Quote();
    std::optional other(NextGemTurn());
    Expect("the other's turn", [&] { return other->IsDone(); });
    Click("createRoom");
    EXPECT_TRUE(UIManager::instance->GetLoaderVisible());
    EXPECT_FALSE(Money().HasPending());
    other.reset();
    Expect("the room", [&] { return !FindShown("createRoom"); });
    ExpectSettled(StartingGems - Pool);
}

TEST_F(CompetitionMoneyTest, WhatFollowsACreationOutlivesACutLinkToo) {
    Launch();
    const QUuid preparation = MakeRoom();
    const auto cutLinkAfter = [&](const QString& operation) {
        Expect(operation, [&] { return Desk().CountOf(operation) == 1; });
        driver.Settle();
        Games().LobbyServer().CutAll();
        Expect("the end of the link", [] { return Bridge().ServerId == 0; });
        EXPECT_FALSE(Money().HasPending());
        Desk().ReleaseLateAnswers();
        Expect("the next connection", [] { return Bridge().ServerId > 0; });
        EXPECT_TRUE(Bridge().isKindLocked);
    };
    for (const char* operation : {PendingMoney::EditCommit, PendingMoney::CancelPreparation, "official-create"})
        Desk().SetFault(operation, Fault::Late());

    CommitEdit(preparation, 2000);
    cutLinkAfter(PendingMoney::EditCommit);
    EXPECT_TRUE(IsDone(Money().CheckPending()));
    ExpectSettled(StartingGems - 2000);

    Forget(Money().CancelLobby(preparation));
    cutLinkAfter(PendingMoney::CancelPreparation);
    EXPECT_TRUE(IsDone(Money().CheckPending()));
    ExpectSettled(StartingGems);

    OpenCreatePage();
    ChoosePassword();
    ChooseEvent();
    Click("createRoom");
    cutLinkAfter("official-create");
    ExpectText("ساخت اتاق قبلی تأیید شد");
    ExpectSettled(StartingGems);
    ExpectNextRoomOpen();
}

TEST_F(CompetitionMoneyTest, ARoomThatIsConfirmedLateLeavesTheNextOneToThePlayer) {
    Launch();
    ChoosePassword();
    ChooseEvent();
    Desk().SetFault("official-create", Fault::Lost());
    Click("createRoom");
    Expect("the request", [&] { return Desk().CountOf("official-create") == 1; });
    Advance(16, 0.1);
    PassNotice();
    Click("back");
    OpenCreatePage();
    EXPECT_FALSE(isChecked(FindShown("privateRoom")));
    ChoosePassword();
    ExpectText("ساخت اتاق قبلی تأیید شد");
    EXPECT_EQ(textOf(FindShown("newRoomPassword")), "رمز");
}

TEST_F(CompetitionMoneyTest, AnEditAndACancellationAreCarriedOutOnce) {
    Launch();
    const QUuid preparation = MakeRoom();
    Desk().SetFault("edit-commit", Fault::Dropped());
    CommitEdit(preparation, 2000);
    EndClientAfter("edit-commit");
    EXPECT_FALSE(IsDone(Money().CheckPending()));
    EXPECT_EQ(Gems(), StartingGems - Pool);
    Await(Money().RetryPending());
    ExpectSettled(StartingGems - 2000);

    Desk().SetFault("edit-commit", Fault::Lost());
    CommitEdit(preparation, 3000);
    EndClientAfter("edit-commit", 3);
    EXPECT_TRUE(IsDone(Money().CheckPending()));
    ExpectSettled(StartingGems - 3000);

    Desk().SetFault("cancel-preparation", Fault::Dropped());
    Forget(Money().CancelLobby(preparation));
    EndClientAfter("cancel-preparation");
    EXPECT_FALSE(IsDone(Money().CheckPending()));
    Desk().SetFault("cancel-preparation", Fault::Lost());
    Forget(Money().RetryPending());
    EndClientAfter("cancel-preparation", 2);
    EXPECT_TRUE(IsDone(Money().CheckPending()));
    ExpectSettled(StartingGems);
}

TEST_F(CompetitionMoneyTest, NothingIsSentThatCouldNotBeRemembered) {
    Launch();
    Quote();
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    const rlimit tiny{20, usual.rlim_max};
    std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &tiny);
    Click("createRoom");
    setrlimit(RLIMIT_FSIZE, &usual);
    driver.Settle();
    EXPECT_EQ(Desk().CountOf("create"), 0);
    EXPECT_FALSE(Money().HasPending());
    EXPECT_FALSE(Preferences::Device().Has(
        OperationKey("Zentar.PublicLobby.Pending.v1.", Bridge().ServerId, ServerAccount().profile.ID)));
    PassNotice();
    Click("createRoom");
    Expect("the room", [&] { return !FindShown("createRoom"); });
    ExpectSettled(StartingGems - Pool);
}

TEST_F(CompetitionMoneyTest, ARecordThatCannotBeReadBlocksCompetitionsOnly) {
    LaunchToMainPage();
    EnterLobby();
    const int server = Bridge().ServerId;
    for (const char* area : {"Zentar.PublicLobby.Pending.v1.", "Zentar.Official.Pending.v1."}) {
        const QString key = OperationKey(area, server, ServerAccount().profile.ID);
        Preferences::Device().Set(key, QString("{}"), Preferences::Enciphered);
    }
    Games().LobbyServer().CutAll();
    Expect("the end of the link", [] { return Bridge().ServerId == 0; });
    Expect("the next connection", [] { return Bridge().ServerId > 0; });
    EXPECT_TRUE(Money().HasUnreadablePending());
    EXPECT_TRUE(Bridge().isKindLocked);
    EXPECT_THROW(Await(Money().CheckPending()), std::runtime_error);
    OpenCreatePage();
    Click("pendingKind");
    EXPECT_TRUE(Bridge().Window().IsActive()) << "The gems come before the event.";
    Bridge().Window().Close();
    Click("createRoom");
    ExpectText("اتاق با موفقیت ساخته شد.");
    EXPECT_EQ(Games().Rooms().last()->Record().ChairIndex, 75);
}

TEST_F(CompetitionMoneyTest, APriceHoldsForTheRoomOnThePage) {
    Launch();
    const QString ordinary = textOf(FindShown("totalPrice"));
    Quote();
    EXPECT_EQ(textOf(FindShown("totalPrice")), QString::number(Pool));
    Look("create-room-competition");
    Click("randomSeats");
    Advance(0.4);
    EXPECT_EQ(textOf(FindShown("totalPrice")), "—");

    Quote();
    setValue(CreatRoomManager::instance->tglRandomSeat, "checked", false);
    CreatRoomManager::instance->AddRoom();
    ExpectText(PublicPrizeDraft::Error("ConfigurationChanged"));
    Bridge().Window().Close();
    PassNotice();
    Click("privateRoom");
    Click("createRoom");
    EXPECT_TRUE(Shows("یک رمز وارد کنید"));
    EXPECT_EQ(Desk().CountOf("create"), 0);

    Games().LobbyServer().CutAll();
    Expect("the end of the link", [] { return Bridge().ServerId == 0; });
    EXPECT_FALSE(Bridge().isPublicSelected);
    EXPECT_EQ(textOf(FindShown("totalPrice")), ordinary);
}

TEST_F(CompetitionMoneyTest, PrizesCanBeSeenWithoutANameOrPasswordButHaveNoPrice) {
    Launch();
    const QList<RoomName> names = std::exchange(CreatRoomManager::instance->rooms, {});
    Click("privateRoom");
    Click("publicRoom");
    Fill("prizeDiamonds", "1600");
    Click("lobbyPrimary");
    EXPECT_TRUE(Shows("باید یک نام انتخاب گردد!"));
    EXPECT_FALSE(Bridge().Window().IsActive());
    CreatRoomManager::instance->rooms = names;
    PassNotice();

    Click("configureKind");
    Click("lobbyPrimary");
    EXPECT_TRUE(Shows("یک رمز وارد کنید"));
    EXPECT_FALSE(Bridge().Window().IsActive());
    EXPECT_TRUE(FindShown("newRoomPassword")->hasActiveFocus());
    Look("create-room-password");
    Type("رمز");
    PassNotice();
    EXPECT_EQ(Desk().CountOf("prepare"), 0);

    Click("configureKind");
    EXPECT_EQ(textOf(FindShown("prizeDiamonds")), "1600");
    Click("lobbyPrimary");
    ExpectText("1600 الماس");
    Click("lobbyPrimary");
    Click("createRoom");
    ExpectText("اتاق رقابت عمومی ساخته شد.");
    PassNotice();
    OpenCreatePage();
    EXPECT_FALSE(isChecked(FindShown("privateRoom")));
}

TEST_F(CompetitionMoneyTest, ARefusedRoomCostsNothingAndItsPriceIsAskedAnew) {
    Launch();
    Quote();
    Desk().SetFault("create", Fault::Refused("QuoteExpired"));
    Click("createRoom");
    ExpectText(PublicPrizeDraft::Error("QuoteExpired"));
    ExpectSettled(StartingGems);
    EXPECT_EQ(textOf(FindShown("totalPrice")), "—");
    PassNotice();
    Click("createRoom");
    Expect("the prizes", [] { return Bridge().Window().IsActive(); });
    EXPECT_EQ(Desk().CountOf("create"), 1);
}

TEST_F(CompetitionMoneyTest, ARoomThatFailedMayHaveBeenPaidFor) {
    Launch();
    Quote();
    Desk().SetFault("create", Fault::Refused("RoomCreationFailed"));
    Click("createRoom");
    ExpectText(PublicPrizeDraft::Error("RoomCreationFailed"));
    ASSERT_TRUE(Money().HasPending());
    Await(Money().CancelPendingCreation());
    ExpectSettled(StartingGems);
}

TEST_F(CompetitionMoneyTest, OnlyACertainOutcomeMakesWayForTheNextOperation) {
    LaunchToMainPage();
    EnterLobby();
    const Json none = Json::object();
    const std::tuple<QString, Json, Json, bool> outcomes[] = {
        {PendingMoney::Create, {{"retired", true}, {"hasReservationAttempt", true}}, none, false},
        {PendingMoney::Create, {{"retired", true}}, none, true},
        {PendingMoney::EditCommit, none, none, false},
        {PendingMoney::EditCommit, none, {{"found", true}, {"accepted", true}}, true},
        {PendingMoney::CancelPreparation, none, {{"found", true}, {"accepted", true}}, false},
        {PendingMoney::CancelPreparation, none, {{"found", true}}, true},
    };
    for (const auto& [operation, preparation, receipt, isCertain] : outcomes) {
        const QUuid request = QUuid::createUuid();
        Money().Remember({.RequestId = request, .PreparationId = QUuid::createUuid(), .Operation = operation});
        Desk().SetFault("preparation", Fault::Refused("Ok", preparation));
        if (operation != PendingMoney::Create)
            Desk().SetFault("operation", Fault::Refused("Ok", receipt));
        EXPECT_EQ(IsDone(Money().CheckPending()), isCertain) << operation.toStdString() << preparation << receipt;
        if (!isCertain)
            EXPECT_THROW(Await(Money().CancelLobby(QUuid::createUuid())), std::runtime_error);
        EXPECT_NE(Money().HasPending(), isCertain);
        Money().Forget(request);
    }
    EXPECT_EQ(Desk().CountOf(PendingMoney::CancelPreparation), 0);
}

TEST_F(CompetitionMoneyTest, AnOfficialRoomIsMadeOnceWhateverIsLost) {
    LaunchToMainPage();
    EnterLobby();
    const qsizetype rooms = Games().Rooms().size();
    Desk().SetFault("official-create", Fault::Dropped());
    MakeOfficialRoom();
    EndClientAfter("official-create");
    ExpectText("اتاق فعالی از درخواست قبلی باقی نمانده");
    EXPECT_EQ(Games().Rooms().size(), rooms);
    PassNotice();

    Desk().SetFault("official-create", Fault::Lost());
    Desk().SetFault("official-preparation", Fault::Refused("Ok", {{"state", "Preparing"}}));
    MakeOfficialRoom();
    EndClientAfter("official-create", 2);
    ExpectText("درخواست قبلی هنوز در حال بررسی است.");
    OpenCreatePage();
    EXPECT_FALSE(FindShown("officialRoom")->isEnabled());
    Advance(OfficialCompetitionClient::CheckPause, 0.1);
    ExpectText("ساخت اتاق قبلی تأیید شد");
    EXPECT_EQ(Games().Rooms().size(), rooms + 1);
    EXPECT_EQ(Desk().CountOf("official-create"), 2);
    ExpectSettled(StartingGems);
}

TEST_F(CompetitionMoneyTest, AnAnswerAboutAnotherRoomSettlesNothing) {
    LaunchToMainPage();
    EnterLobby();
    Json answer{{"competitionId", Local::RankingService::OpenEvent}, {"roomId", ToJson(QUuid::createUuid())}};
    answer["baseCost"] = 5;
    Desk().SetFault("official-create", Fault::Refused("Created", answer));
    MakeOfficialRoom();
    ExpectText(OfficialCompetitionClient::Error({}));
    EXPECT_TRUE(Bridge().Official.HasPending());
    ExpectText("اتاق فعالی از درخواست قبلی باقی نمانده");
    EXPECT_FALSE(Bridge().isKindLocked);
}

TEST_F(CompetitionMoneyTest, ARoomsLobbyShowsWhatIsPlayedFor) {
    Launch();
    MakeRoom();
    driver.Use(*Games().Rooms().last());
    driver.Enter();
    Tap("roomPrizes");
    EXPECT_FALSE(FindShown("roomPrizes")->isEnabled());
    Reach("prize1");
    Look("room-prizes");
    driver.StartGame();
    Frames(2);
    EXPECT_FALSE(FindShown("prize1"));
    Network().LeftRoom();
    Games().RemoveRoom(driver.Room());

    MakeOfficialRoom();
    Expect("the room", [&] { return !FindShown("createRoom"); });
    driver.Use(*Games().Rooms().last());
    driver.Enter();
    Reach("roomEvent");
    Look("room-event-lobby");
    Click("roomEvent");
    Reach("officialRows");
    Look("room-event");
    Key(Qt::Key_Back);
    driver.StartGame();
    Bridge().Official.OpenResult(*Bridge().Account(), driver.Room().Record().roomIdentity,
                                 Local::RankingService::OpenEvent);
    EXPECT_TRUE(Shows(Local::RankingService::TitleOfOpenEvent)) << "The results of its game name it, too.";
}

/// No test by itself: the client that `KilledClient` starts.
TEST_F(CompetitionMoneyTest, DISABLED_Spend) {
    const auto operation = SecondClient::TakeOver(*this).get<QString>();
    LaunchToMainPage();
    EnterLobby();
    if (operation == "official-create") {
        MakeOfficialRoom();
    } else if (operation == PendingMoney::Create) {
        OpenCreatePage();
        Quote();
        Click("createRoom");
    } else {
        OpenCreatePage();
        const QUuid preparation = MakeRoom();
        if (operation == PendingMoney::EditCommit)
            CommitEdit(preparation, 2000);
        else
            Forget(Money().CancelLobby(preparation));
    }
    // The clock stands still, so that no request is given up.
    EXPECT_TRUE(WaitFor([] { return false; })) << "The client has outlived its operation.";
}

struct LastDeed {
    const char* name;
    const char* operation;
    /// Without one the answer is on its way, or has arrived.
    std::optional<Fault> fault;
    int gems;
};

class KilledClient : public CompetitionMoneyTest, public testing::WithParamInterface<LastDeed> {};

INSTANTIATE_TEST_SUITE_P(
    Competitions, KilledClient,
    testing::Values(LastDeed("LostCreation", PendingMoney::Create, Fault::Dropped(), 10'000),
                    LastDeed("Creation", PendingMoney::Create, Fault::Lost(), 8500),
                    LastDeed("Edit", PendingMoney::EditCommit, Fault::Lost(), 8000),
                    LastDeed("Cancellation", PendingMoney::CancelPreparation, Fault::Lost(), 10'000),
                    LastDeed("AnsweredCancellation", PendingMoney::CancelPreparation, std::nullopt, 10'000),
                    LastDeed("OfficialCreation", "official-create", Fault::Lost(), 10'000)),
    [](const auto& deed) { return std::string(deed.param.name); });

TEST_P(KilledClient, FindsWhatItHasDone) {
    const auto& [name, operation, fault, gems] = GetParam();
    if (fault)
        Desk().SetFault(operation, *fault);
    SecondClient client(*this, "CompetitionMoneyTest.DISABLED_Spend", operation);
    client.AwaitDeath([&] { return Desk().CountOf(operation) > 0; });

    Restart();
    ClientWalk::Launch();
    ReachMainPage();
    EnterLobby();
    if (Bridge().Official.HasPending()) {
        ExpectText("ساخت اتاق قبلی تأیید شد");
    } else {
        EXPECT_TRUE(Bridge().isKindLocked || !fault);
        if (!IsDone(Money().CheckPending()))
            Await(Money().CancelPendingCreation());
    }
    EXPECT_EQ(Desk().CountOf(operation), 1);
    ExpectSettled(gems);
}

} // namespace
} // namespace Dravelin::Competitions
