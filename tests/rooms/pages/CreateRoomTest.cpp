#include "app/startup/GameManager.h"
#include "localserver/competitions/CompetitionDesk.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Lobby.h"
#include "localserver/scenarios/book/ScenarioBook.h"
#include "protocol/interaction/InteractionCodec.h"
#include "rooms/create/CreatRoomManager.h"
#include "rooms/create/ScenarioCreationTimingUi.h"
#include "rooms/names/RoomNameManager.h"
#include "settings/Dal.h"
#include "settings/GameState.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using namespace NewScenariosClient;

constexpr int BackgroundGroup = 7;
constexpr auto NamesCall = "services/SelectRoomNameByUsername";

class CreateRoomTest : public RoomsClient {
public:
    CreateRoomTest() {
        BaseInfo& prices = servers->baseInfo;
        prices.GemCreateRoom = 100;
        prices.GemRoom = 20;
        prices.GemChair = 3;
        prices.MinPTimeForCRoom = 60;
        ServerAccount().roomNames = {{.id = 4, .name = "waiting", .state = 0},
                                     {.id = 5, .name = "<b>Cafe</b>", .state = 1, .IsClan = true},
                                     {.id = 6, .name = "rejected", .state = -1}};
        Games().LobbyServer().intercept = [this](Local::Peer& peer, const QString& message) {
            if (message.contains("crm^")) {
                requests.append(message.mid(Message::CharsVallidator.size()));
                if (const auto answer = std::exchange(refusal, nullptr)) {
                    answer(peer);
                    return true;
                }
            }
            return !knowsNewerScenarios && message.contains("icp^");
        };
    }
    ~CreateRoomTest() override { Games().LobbyServer().intercept = nullptr; }

    void LaunchToPage() {
        LaunchToRoomList();
        OpenPage();
    }
    void OpenPage() {
        Tap("newRoom");
        Reach("createRoom");
        AwaitLobby();
    }
    void AwaitLobby() {
        Expect("what the lobby says of chairs and scenarios", [this] {
            return Network().neighbours.competitions->SupportsNewChairs() == Desk().isOpen &&
                   ScenarioCreationTimingUi::TryContext().error.isEmpty();
        });
    }
    void ExpectRefusal(const QString& button, const QString& notice) {
        Click(button);
        EXPECT_TRUE(Shows(notice)) << notice.toStdString();
        PassNotice();
    }

    /// The first of those that every server has.
    void TakeOldChair() {
        for (int passed = 0; passed < RoomChairCatalog::NewCount; ++passed)
            Page().NextChair();
    }

    Local::CompetitionDesk& Desk() { return servers->Get<Local::CompetitionDesk>(); }
    static CreatRoomManager& Page() { return *CreatRoomManager::instance; }
    static LoginData& Account() { return *GameState::instance->CashUserData; }
    QStringList Options() const { return valueOf(Page().dropDownRoonNames, "model").toStringList(); }

    void AnnounceScenario(const InteractionScenarioCatalogEntry& entry) {
        const InteractionCapabilityResponse answer{
            .Accepted = true,
            .RequestedScenarioId = entry.ScenarioId,
            .Features = {"ordered-state", "generic-ability", "dynamic-panel", "pilot-settings", "precise-room-times"},
            .Scenarios = {entry}};
        Games().LobbyServer().Peers().first()->Send(
            Message::Create(MessageType::InteractionCapabilitiesResult,
                            InteractionCodec::Encode(answer, InteractionCodec::MaximumProjectionBytes)));
        driver.Settle();
    }
    void OpenClocks() {
        Click("talkTimes");
        Expect("clocks that can be changed", [&] { return FindShown("timeTurnNormal")->isEnabled(); });
    }

    QStringList requests;
    bool knowsNewerScenarios = true;
    /// Takes the place of the server's answer to the next request for a room.
    std::function<void(Local::Peer&)> refusal;
};

TEST_F(CreateRoomTest, SendsEveryChoiceAndPaysThePriceItShowed) {
    Desk().isOpen = false;
    ServerAccount().profile.AccType = 3;
    // No field of a message holds a caret.
    ServerAccount().profile.DisplayName = "Ali ^_^";
    LaunchToRoomList();
    EXPECT_EQ(textOf(FindShown("basePrice")), "100");
    OpenPage();
    const int gems = Account().Gem;
    EXPECT_THAT(Options(), ElementsAre("Cafe"));
    EXPECT_EQ(textOf(FindShown("totalPrice")), "100");

    TakeOldChair();
    for (const char* button : {"scenario6", "backgroundPrevious", "backgroundNext", "chairNext", "chairNext",
                               "randomSeats", "hideMessages", "hideView", "privateRoom"})
        Click(button);
    Fill("newRoomPassword", "رمز 1");
    Click("narrator");
    Click("راوی سوم");
    OpenClocks();
    Fill("timeChaous", "۳۰۰");
    Click("applyTimes");
    EXPECT_EQ(textOf(FindShown("totalPrice")), "123");
    Click("createRoom");

    Expect("the list", [&] { return !FindShown("createRoom"); });
    EXPECT_THAT(
        requests,
        ElementsAre(
            QString("crm^<b>Cafe</b>^%1^6^False^رمز 1^Ali _^0^1^2^2^20^20^30^30^20^300^25^25^3^True^True^5^True")
                .arg(Account().Username)));
    EXPECT_EQ(Account().Gem, gems - 123);
    EXPECT_EQ(textOf(Page().txtCreatRoomPassword), "");
}

TEST_F(CreateRoomTest, ThePasswordOutlivesARefusalAndEndsWithItsRoom) {
    LaunchToPage();
    Click("privateRoom");
    Fill("newRoomPassword", "رمز 1");
    const std::pair<const char*, std::function<void(Local::Peer&)>> ends[] = {
        {"ازدحام", [](Local::Peer& peer) { peer.Send(Message::Create(MessageType::CreateRoomResault, -3, 0)); }},
        {"دسترسی", [](Local::Peer& peer) { peer.Send(Message::Create(MessageType::AccessBlocked)); }},
        {"پاسخی از سرور نرسید", [](Local::Peer& peer) { peer.Close(); }},
    };
    for (const auto& [notice, refuse] : ends) {
        refusal = refuse;
        Click("createRoom");
        EXPECT_EQ(textOf(Page().txtCreatRoomPassword), "") << notice;
        ExpectText(notice);
        EXPECT_EQ(textOf(FindShown("newRoomPassword")), "رمز 1") << notice;
        PassNotice();
    }
    AwaitLobby();
    Click("createRoom");
    ExpectText("اتاق با موفقیت ساخته شد.");
    EXPECT_TRUE(requests.last().contains("^رمز 1^"));
    PassNotice();
    OpenPage();
    EXPECT_FALSE(isChecked(FindShown("privateRoom")));
    EXPECT_EQ(textOf(Page().txtCreatRoomPassword), "");
}

TEST_F(CreateRoomTest, RefusesInOrderAndSendsNothing) {
    Desk().isOpen = false;
    LaunchToPage();
    Account().PlayTime = 59;
    Account().Gem = 119;
    const QList<RoomName> names = std::exchange(Page().rooms, {});
    for (const char* button : {"backgroundNext", "backgroundNext", "backgroundNext", "privateRoom"})
        Click(button);

    ExpectRefusal("createRoom", "حداقل 60 دقیقه");
    Account().PlayTime = 60;
    ExpectRefusal("createRoom", "باید یک نام انتخاب گردد!");
    Page().rooms = names;
    ExpectRefusal("createRoom", "صندلی‌های جدید را پشتیبانی نمی‌کند");
    TakeOldChair();
    EXPECT_TRUE(FindShown("CreationBackgroundLock"));
    Look("create-room-locked");
    ExpectRefusal("createRoom", "هنوز خریداری نشده");
    Click("backgroundPrevious");
    EXPECT_FALSE(FindShown("CreationBackgroundLock"));
    ExpectRefusal("createRoom", "الماس کافی ندارید!");
    Account().Gem = 120;
    ExpectRefusal("createRoom", "یک رمز وارد کنید");
    EXPECT_TRUE(FindShown("newRoomPassword")->hasActiveFocus());
    Fill("newRoomPassword", "a^b");
    ExpectRefusal("createRoom", "پیام ساخت اتاق معتبر نیست");
    Fill("newRoomPassword", "ab");
    Games().LobbyServer().Stop();
    ASSERT_TRUE(WaitFor([] { return Network().LobbyState() != LinkState::Accepted; }));
    Page().CurentChairIndex = RoomChairCatalog::DefaultId;
    ExpectRefusal("createRoom", "ارتباط اینترنتی شما برقرار نیست!");
    EXPECT_THAT(requests, IsEmpty());
}

TEST_F(CreateRoomTest, TheStaffTogglesFollowTheAccountAtEveryOpening) {
    LaunchToPage();
    for (const int access : {2, 1, 5}) {
        Key(Qt::Key_Escape);
        Account().AccType = access;
        OpenPage();
        EXPECT_EQ(FindShown("hideView") != nullptr, access > 1);
        EXPECT_EQ(FindShown("hideMessages") != nullptr, access > 1);
    }
    Click("hideView");
    Click("hideMessages");
    Account().AccType = 1;
    Expect("the names", [] { return !Page().rooms.isEmpty(); });
    Click("createRoom");
    Expect("the request", [&] { return !requests.isEmpty(); });
    EXPECT_THAT(requests.value(0).toStdString(), testing::EndsWith("^25^0^False^False^5^True"));
}

TEST_F(CreateRoomTest, NothingThatWasChosenStaysForTheNextAccount) {
    servers->Accounts().Create("sister", "secret-word", "خواهر");
    LaunchToPage();
    Click("privateRoom");
    Fill("newRoomPassword", "رمز 1");
    Click("chairNext");
    Network().talkTime.timeChaous = 60'000;
    Tap("manageNames");
    Fill("newRoomName", "نام تازه");

    GameManager::instance->LogoutLocalOnly();
    Reach("login");
    SubmitLogin("sister", "secret-word");
    ReachMainPage();
    OpenRoomList();
    OpenPage();
    EXPECT_EQ(Page().Password(), QString());
    EXPECT_EQ(Page().CurentChairIndex, RoomChairCatalog::DefaultId);
    EXPECT_EQ(Network().talkTime.timeChaous, TalkTime().timeChaous);
    Click("privateRoom");
    EXPECT_EQ(textOf(FindShown("newRoomPassword")), "");
    Tap("manageNames");
    EXPECT_EQ(textOf(Reach("newRoomName")), "");
}

TEST_F(CreateRoomTest, OfTwoNameRequestsOnlyTheLaterIsDrawnAndNoNameTwice) {
    LaunchToPage();
    Tap("manageNames");
    Reach("rejected");
    Https().SetFault(NamesCall, Local::Fault::Late(), 2);
    Page().BindDataFromServer();
    RoomNameManager::instance->BindDataFromServer();
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 2; }));

    const RoomName later{.id = 7, .name = "later", .state = 1};
    ServerAccount().roomNames = {later, later};
    Page().BindDataFromServer();
    RoomNameManager::instance->BindDataFromServer();
    ASSERT_TRUE(WaitFor([&] { return !Options().isEmpty() && Shows("تایید شده"); }));
    Https().ReleaseLateAnswers();
    ASSERT_TRUE(WaitFor([] { return !BackgroundWork::Any(); }));
    Frames(5);

    EXPECT_THAT(Options(), ElementsAre("later"));
    EXPECT_EQ(componentsInChildren<RoonNameItem>(stage->DesignArea()).size(), 1);
    EXPECT_FALSE(FindShown("rejected"));
}

TEST_F(CreateRoomTest, NamesThatCannotBeReadAreAskedForAgainByATap) {
    LaunchToPage();
    Https().SetFault(NamesCall, Local::Fault::Status(500), 1);
    Page().BindDataFromServer();
    Reach("دریافت نشد؛ تلاش دوباره");
    PassNotice();
    Picture("create-room-without-names");
    Click("roomNames");
    Expect("the names", [&] { return !Options().isEmpty(); });
}

TEST_F(CreateRoomTest, NamesThatCannotBeReadAreNotShownAsNone) {
    ServerAccount().roomNames.clear();
    LaunchToPage();
    Https().SetFault(NamesCall, Local::Fault::Status(500), 1);
    Tap("manageNames");
    Tap("تلاش دوباره");
    Reach("هنوز نامی رزرو نکرده‌اید.");
}

TEST_F(CreateRoomTest, NamesAreReservedAndRenamedAndThenOffered) {
    ServerAccount().roomNames.removeLast();
    LaunchToPage();
    Tap("manageNames");
    Reach("در حال بررسی");
    Fill("newRoomName", "four");
    ExpectRefusal("addRoomName", "حداقل طول نام");
    Fill("newRoomName", "a&b=5");
    Click("addRoomName");
    Expect("three names", [] { return RoomNameManager::instance->names.size() == 3; });
    EXPECT_EQ(textOf(Reach("newRoomName")), "");
    PassNotice();
    Fill("newRoomName", "one more");
    ExpectRefusal("addRoomName", "حداکثر اسامی");
    Look("room-names");

    Click("editName");
    EXPECT_EQ(textOf(FindShown("changedRoomName")), "a&b=5");
    Click("saveRoomName");
    ExpectText("نام تکراری و یا غیرقابل قبول");
    Reach("changedRoomName");
    Fill("changedRoomName", "نام تازه");
    Click("saveRoomName");
    ExpectText("بروزرسانی انجام شد!");
    Tap("back");
    Expect("the names", [&] { return Options() == QStringList{"Cafe", "نام تازه"}; });
}

TEST_F(CreateRoomTest, ANameWhoseAnswerWasLostIsListed) {
    ServerAccount().roomNames.removeLast();
    LaunchToPage();
    Tap("manageNames");
    Reach("در حال بررسی");
    Fill("newRoomName", "night owls");
    Https().SetFault("services/AddRoomName", Local::Fault::Lost(), 1);
    Click("addRoomName");
    Expect("the name", [] { return RoomNameManager::instance->names.size() == 3; });
}

TEST_F(CreateRoomTest, ASoldBackgroundIsOpenToItsOwnerAndToManagers) {
    ServerAccount().Grant(BackgroundGroup, 7);
    LaunchToPage();
    Click("allBackgrounds");
    EXPECT_FALSE(FindShown("background3")->isEnabled());
    Click("background7");
    Click("background3");
    Advance(1);
    Look("background-picker");
    Click("confirmBackground");
    EXPECT_EQ(Page().CurentRoomIndex, 7);
    EXPECT_FALSE(FindShown("CreationBackgroundLock"));

    Click("allBackgrounds");
    Account().AccType = 4;
    Advance(0.3);
    Click("background59");
    Click("background3");
    Key(Qt::Key_Escape);
    EXPECT_EQ(Page().CurentRoomIndex, 7);
    Click("allBackgrounds");
    Click("background59");
    Click("confirmBackground");
    Click("backgroundNext");
    EXPECT_EQ(Page().CurentRoomIndex, 59);
}

TEST_F(CreateRoomTest, AServerWithoutProfilesLocksNoBackground) {
    Games().hasClientProfiles = false;
    LaunchToPage();
    Click("allBackgrounds");
    Click("background3");
    Click("confirmBackground");
    EXPECT_EQ(Page().CurentRoomIndex, 3);
    EXPECT_FALSE(FindShown("CreationBackgroundLock"));
    Click("createRoom");
    ExpectText("اتاق با موفقیت ساخته شد.");
}

TEST_F(CreateRoomTest, AScenariosClocksAreThoseThatItsServerAllows) {
    LaunchToPage();
    Click("scenario12");
    OpenClocks();
    Fill("timeTurnNormal", "۴۵.۵");
    Fill("timeChaous", "300.001");
    ExpectRefusal("applyTimes", "بین 1 و 300 ثانیه");
    Fill("timeChaous", "x");
    ExpectRefusal("saveTimes", "عدد معتبر");
    EXPECT_FALSE(Dal::getTalkTime());

    // What is typed outlasts news of the scenario, but not the server's own say.
    InteractionScenarioCatalogEntry entry = Local::ScenarioBook::Of(12);
    entry.Version = "2";
    (*entry.RoomSettings)["timing.chaosMs"] = {90'500, 0, 300'000, false};
    (*entry.RoomSettings)["timing.derazMs"].Value = 26'000;
    AnnounceScenario(entry);
    EXPECT_EQ(textOf(FindShown("timeTurnNormal")), "۴۵.۵");
    EXPECT_EQ(textOf(FindShown("timeChaous")), "90.5");
    EXPECT_FALSE(FindShown("timeChaous")->isEnabled());
    EXPECT_EQ(textOf(FindShown("timeNightDeraz")), "26");
    Look("create-room-clocks");
    Click("saveTimes");
    EXPECT_EQ(Dal::getTalkTime()->timeTurnNormal, 45'500);
    Click("applyTimes");
    Click("createRoom");
    Expect("the request", [&] { return requests.size() == 1; });
    EXPECT_THAT(requests.first().toStdString(), testing::HasSubstr("^12^True^"));
    EXPECT_THAT(requests.first().toStdString(), testing::HasSubstr("^20^20^45.5^30^20^90.5^26^25^"));
}

TEST_F(CreateRoomTest, ANewLobbyLinkKeepsTheChosenScenarioButNotItsClocks) {
    Games().isStrict = true;
    LaunchToPage();
    Click("scenario9");
    OpenClocks();
    Fill("timeTurnNormal", "45.5");
    ExpectRefusal("applyTimes", "زمان اعشاری را پشتیبانی نمی‌کند");
    Fill("timeTurnNormal", "45");
    Click("applyTimes");
    Games().LobbyServer().CutAll();
    ASSERT_TRUE(WaitFor([] { return Network().LobbyState() != LinkState::Accepted; }));
    Expect("the link", [] { return Network().LobbyState() == LinkState::Accepted; });
    Expect("the scenario", [&] { return FindShown("scenario9") && isChecked(FindShown("scenario9")); });
    Click("talkTimes");
    Expect("its clocks", [&] { return textOf(FindShown("timeTurnNormal")) == "30"; });
}

TEST_F(CreateRoomTest, TalkTimesAreCheckedStoredLoadedAndReset) {
    knowsNewerScenarios = false;
    LaunchToPage();
    Click("talkTimes");
    ExpectRefusal("loadTimes", "موجود نیست");
    for (const char* text : {"19", "301", "-20"}) {
        Fill("timeNightCity", text);
        ExpectRefusal("applyTimes", "بین 20 ت 300");
    }
    Fill("timeNightCity", "20.5");
    ExpectRefusal("applyTimes", "برگردانده شد");
    EXPECT_EQ(textOf(FindShown("timeNightCity")), "25");
    for (const char* text : {"x", "2147484", "-2147484"}) {
        Fill("timeMoarefe", text);
        Click("saveTimes");
        EXPECT_FALSE(Dal::getTalkTime()) << text;
    }

    const TalkTime chosen{.timeMoarefe = 300'000, .timeNightCity = 20'000};
    Fill("timeMoarefe", "300");
    Fill("timeNightCity", "20");
    Click("saveTimes");
    EXPECT_EQ(Dal::getTalkTime(), chosen);
    EXPECT_EQ(Network().talkTime, TalkTime());
    Click("loadTimes");
    EXPECT_EQ(Network().talkTime, chosen);
    Click("resetTimes");
    EXPECT_EQ(Network().talkTime, TalkTime());
    EXPECT_EQ(textOf(FindShown("timeMoarefe")), "20");
}

} // namespace
} // namespace Dravelin
