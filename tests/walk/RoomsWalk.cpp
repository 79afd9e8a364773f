#include "app/startup/GameManager.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Lobby.h"
#include "localserver/rooms/Matchmaker.h"
#include "localserver/rooms/Room.h"
#include "settings/GameState.h"
#include "table/cards/LobbyItem.h"
#include "talk/room/ZVoip.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin {
namespace {

class RoomsWalk : public RoomsClient {
public:
    /// From the list into the room, without a seat yet.
    void Enter(Local::Room& room) {
        driver.Use(room);
        Tap(Button("connectRoom", room));
        Reach("joinRoom");
        driver.Settle();
    }
    void SitDown(Local::Room& room) {
        Enter(room);
        Click("joinRoom");
        ExpectSeat();
    }
    void ExpectSeat() {
        Expect("a seat", [] { return Network().isJoined(); });
        driver.Settle();
    }
    void Leave() {
        Tap("back");
        Tap("leaveRoom");
    }
    /// Waits for the notice, takes its picture, and lets it go.
    void ExpectNotice(const QString& text, const QString& picture) {
        ExpectText(text);
        Look(picture);
        PassNotice();
    }
};

TEST_F(RoomsWalk, FromTheServerListThroughAPrivateRoomToOneOfOnesOwn) {
    OpenRoom({.record = {.name = "کافه نادری", .score = 920, .totalGame = 46, .BlueSign = true}}, 7);
    OpenRoom({.record = {.name = "<color=orange>شب یلدا</color>", .SenarioIndex = 2, .score = 610, .totalGame = 30}},
             10);
    OpenRoom({.record = {.name = "Night Owls", .SenarioIndex = 5, .score = 90, .totalGame = 4}}, 2);
    OpenRoom({.record = {.name = "میز آخر", .SenarioIndex = 3, .score = 40, .totalGame = 2}}, 8);
    Local::Room& friends = OpenRoom({.record = {.name = "محفل خصوصی",
                                                .SenarioIndex = 1,
                                                .RoomLocationIndex = 5,
                                                .ChairIndex = 9,
                                                .score = 250,
                                                .totalGame = 12},
                                     .password = "راز 12"},
                                    6);
    LaunchToRoomList();
    Look("rooms-list");

    Click("roomFilters");
    Click("scenario0");
    Click("scenario5");
    EXPECT_FALSE(Shows("کافه نادری"));
    Look("rooms-filters");
    Key(Qt::Key_Escape);
    Fill("roomSearch", "نیست");
    Reach("اتاقی با این مشخصات پیدا نشد.");
    Look("rooms-none-found");
    Fill("roomSearch", "محفل");

    Enter(friends);
    Click("joinRoom");
    Fill("roomPassword", "1234");
    Look("rooms-password");
    Click("enterRoom");
    ExpectNotice("رمز اتاق اشتباه است!", "rooms-wrong-password");
    Tap("joinRoom");
    Fill("roomPassword", "راز 12");
    Key(Qt::Key_Return);
    ExpectSeat();
    EXPECT_FALSE(FindShown("manageRoom"));
    Look("rooms-seated");

    Click("openChat");
    Fill("chatInput", "سلام به همه");
    Click("chatSend");
    ExpectText("سلام به همه");
    driver.Push("stm^2^خوش آمدی! <b>بنشین</b> تا شروع کنیم");
    EXPECT_TRUE(Shows("خوش آمدی!"));
    Look("rooms-chat");
    Key(Qt::Key_Escape);
    Leave();
    Reach("newRoom");
    Expect("the free seat", [&] { return friends.PlayerSeats().size() == 6; });

    Fill("roomSearch", "");
    const int gems = GameState::instance->CashUserData->Gem;
    Click("newRoom");
    Tap("scenario3");
    Click("backgroundNext");
    Click("chairNext");
    Look("rooms-create");
    Click("nightPreview");
    Click("privateRoom");
    Fill("newRoomPassword", "77");
    Click("talkTimes");
    driver.Settle();
    Fill("timeTurnNormal", "45");
    Look("rooms-talk-times");
    Click("applyTimes");
    PassNotice();
    Look("rooms-create-settings");
    const int price = textOf(FindShown("totalPrice")).toInt();
    Click("createRoom");
    ExpectNotice("اتاق با موفقیت ساخته شد.", "rooms-created");
    Local::Room& own = *Games().Rooms().last();
    EXPECT_EQ(own.Plan().clocks.timeTurnNormal, 45'000);
    EXPECT_EQ(ServerAccount().profile.Gem, gems - price);

    for (int count = 0; count < 5; ++count)
        own.SeatSimulated();
    Enter(own);
    Click("joinRoom");
    Fill("roomPassword", "77");
    Click("enterRoom");
    ExpectSeat();
    Click("manageRoom");
    Click("قفل ورود");
    Expect("the lock", [&] { return own.IsSet(MessageType::LockJoin) && Network().LockJoin; });
    Look("rooms-moderation");
    Key(Qt::Key_Escape);
    Click(ZVoip::CardOf(2)->element());
    Look("rooms-member");
    Click("اخراج و منع ورود");
    Expect("the member's removal", [&] { return !own.MemberAt(2) && !ZVoip::CardOf(2); });
    Look("rooms-own");

    Leave();
    Tap(Button("deleteRoom", own));
    Look("rooms-delete");
    const QString row = Button("room", own);
    Click("yes");
    Expect("the room's removal", [&] { return !FindShown(row); });
    Tap("back");
    ReachMainPage();
    EXPECT_EQ(textOf(FindShown("mainGems")), QString::number(gems - price));
}

TEST_F(RoomsWalk, EveryMishapIsToldAndLeavesAScreenThatWorks) {
    Local::Room& full = OpenRoom({.record = {.name = "میز پر", .MaxUser = 12, .SenarioIndex = 7}}, 12);
    Local::Room& starting = OpenRoom({.record = {.name = "جام شبانه"}}, 9);
    Local::Room& strict = OpenRoom({.record = {.name = "سخت‌گیرها", .RoomLocationIndex = 8}}, 7);
    Local::Room& shaky = OpenRoom({.record = {.name = "شب یلدا", .MaxUser = 16, .RoomLocationIndex = 12}}, 15);
    Local::Room& dead = OpenRoom({.record = {.name = "خاموش"}});
    LaunchToRoomList();

    Enter(full);
    Click("joinRoom");
    ExpectNotice("ظرفیت اتاق تکمیل است!", "rooms-full");
    Tap("back");

    SitDown(strict);
    strict.Remove(ServerAccount().profile.Username);
    ExpectNotice("شما را از اتاق بیرون کردند.", "rooms-kicked");

    SitDown(shaky);
    driver.Cut();
    EXPECT_TRUE(Shows("در حال اتصال دوباره"));
    Look("rooms-link-lost");
    driver.Reconnect();
    EXPECT_FALSE(Shows("در حال اتصال دوباره"));
    EXPECT_EQ(Network().MyIdInRoom(), 15);
    Games().RemoveRoom(shaky);
    ExpectNotice("این اتاق حذف شد!", "rooms-removed");

    dead.Stop();
    Tap(Button("connectRoom", dead));
    ExpectNotice("اتصال به سرور برقرار نشد", "rooms-unreachable");

    // The list is a moment behind the room.
    const QString before = starting.Record().ToText();
    driver.Use(starting);
    driver.StartGame();
    Games().LobbyServer().Broadcast(Message::Create(MessageType::RoomList, before));
    Enter(starting);
    Tap("joinRoom");
    ExpectNotice("بازی این اتاق شروع شده است!", "rooms-started");
    Tap("back");
    Reach("در حال بازی");
    EXPECT_FALSE(FindShown(Button("connectRoom", starting)));
    SitDown(strict);
}

TEST_F(RoomsWalk, ARevokedSignInEndsAtTheLoginPanel) {
    Local::Room& room = OpenRoom({.record = {.name = "شب یلدا"}});
    LaunchToMainPage();
    for (Local::FrameServer* server : std::initializer_list<Local::FrameServer*>{&room, &Games().LobbyServer()}) {
        OpenRoomList();
        SitDown(room);
        ServerAccount().tokenHashes.clear();
        server->CutAll();
        Reach("login");
        EXPECT_TRUE(Shows("اعتبار ورود این حساب لغو شده است"));
        EXPECT_FALSE(Network().roomConnection || Network().serverConnection);
        SubmitLogin();
        ReachMainPage();
    }
}

TEST_F(RoomsWalk, OnlyWhoeverLeftAGameIsOfferedItAgain) {
    servers->Accounts().Create("sister", "secret-word", "خواهر");
    Local::Room& room = OpenRoom({.record = {.name = "شب یلدا"}}, 7);
    LaunchToRoomList();
    SitDown(room);
    driver.StartGame();
    Relaunch();
    Reach("backToGame");

    GameManager::instance->LogoutLocalOnly();
    Reach("login");
    SubmitLogin("sister", "secret-word");
    ReachMainPage();
    EXPECT_FALSE(FindShown("backToGame"));

    GameManager::instance->LogoutLocalOnly();
    Reach("login");
    SubmitLogin();
    Tap("backToGame");
    Expect("the game", [] { return Network().isJoined() && Network().phase == Phase::Game; });
}

TEST_F(RoomsWalk, AQuickMatchIsLeftOnceAndThenTaken) {
    LaunchToMainPage();
    Tap("quickMatch");
    Tap("quickMatch3");
    ExpectText("در حال پیدا کردن یک اتاق");
    Look("quick-match");
    Click("leaveMatch");
    ASSERT_TRUE(WaitFor([&] { return Games().MatchmakerServer().Peers().isEmpty(); }));
    Advance(5);
    EXPECT_TRUE(Games().Rooms().isEmpty());

    const int keys = ServerAccount().profile.Key;
    Tap("quickMatch");
    Tap("quickMatch3");
    Expect("a seat", [] { return Network().isJoined(); });
    Reach("openChat");
    EXPECT_FALSE(FindShown("leaveMatch"));
    EXPECT_FALSE(FindShown("startGame"));
    Advance(4);
    Look("quick-match-room");

    Leave();
    ReachMainPage();
    const int price = GameState::instance->baseINFO.KeyMatchmaker;
    Expect("the keys", [&] { return textOf(FindShown("mainKeys")) == QString::number(keys - price); });
    OpenRoomList();
    EXPECT_EQ(Network().LobbyState(), LinkState::Accepted);
}

} // namespace
} // namespace Dravelin
