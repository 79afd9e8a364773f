#include "app/startup/GameManager.h"
#include "engine/sound/Mixer.h"
#include "game/tools/UserPropertiesManager.h"
#include "localserver/management/ManagementService.h"
#include "localserver/rooms/GameServers.h"
#include "management/RoomManagementDialog.h"
#include "protocol/AccessType.h"
#include "rooms/lobby/CustomRoomManager.h"
#include "shell/pages/Page.h"
#include "table/cards/LobbyItem.h"
#include "table/cards/SeatCards.h"
#include "table/chairs/RoomChairCatalog.h"
#include "table/layout/DynamicRoomManager.h"
#include "talk/room/ZVoip.h"
#include "tests/management/ManagedRoomTest.h"

#include <private/qquickwindow_p.h>

namespace Dravelin::RoomManagementClient {
namespace {

TEST(RoomSortModel, PutsVerifiedRoomsFirstAndTheOthersInTheChosenOrder) {
    QList<RoomDefenation> rooms;
    const auto add = [&](const char* creator, int members, int score, bool isVerified = false) {
        rooms.append({.userCount = members,
                      .CreatorUsername = creator,
                      .roomIdentity = QUuid(uint(rooms.size()) + 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0),
                      .score = score,
                      .totalGame = int(rooms.size()),
                      .BlueSign = isVerified});
    };
    add("guest", 3, 10);
    add("guest", 9, 20);
    add("Player", 1, 5);
    add("guest", 0, 0, true);
    add("guest", 5, 90, true);
    RoomDirectory directory;
    directory[rooms[0].roomIdentity] = {.RoomNameId = 7};
    directory[rooms[1].roomIdentity] = {.RoomNameId = 12, .IsClan = true, .ClanId = 4};

    const std::pair<RoomSortMode, QList<int>> orders[] = {{RoomSortMode::OwnAndClan, {4, 3, 2, 1, 0}},
                                                          {RoomSortMode::Recent, {4, 3, 1, 0, 2}},
                                                          {RoomSortMode::Popular, {4, 3, 1, 0, 2}},
                                                          {RoomSortMode::Score, {4, 3, 1, 0, 2}}};
    for (const auto& [mode, order] : orders)
        EXPECT_EQ((RoomSortModel{mode, "player", 4, {12, 7}}.Sort(rooms, directory)), order) << int(mode);

    const QUuid zero;
    EXPECT_EQ(RoomSortModel::Rank(zero, 1), RoomSortModel::Rank(QUuid(1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0), 0));
    EXPECT_NE(RoomSortModel::Rank(zero, 1), RoomSortModel::Rank(zero, 0));
}

TEST(DirectoryPages, AreADirectoryOnlyTogether) {
    const auto page = [id = QUuid::createUuid()](int index, int room) {
        return RoomManagementState{.Rooms = {{.RoomId = QUuid(uint(room), 0, 0, 0, 0, 0, 0, 0, 0, 0, 0)}},
                                   .DirectoryId = id,
                                   .PageIndex = index,
                                   .PageCount = 2};
    };
    DirectoryPages pages;
    EXPECT_FALSE(pages.Add(page(1, 1)));
    EXPECT_THROW(pages.Add(page(0, 1)), JsonError);
    EXPECT_EQ(pages.Add(page(0, 2))->size(), 2);
    EXPECT_THROW(pages.Add(page(2, 3)), JsonError);
}

using ManagementTest = ManagedRoomTest;

TEST_F(ManagementTest, TheOwnerSetsTheLobbyAndEverybodySeesIt) {
    Tap("manageRoom");
    Look("management-menu");
    Tap("pinMessage");
    Fill("managementText", QString(73, QChar(0x628)));
    EXPECT_FALSE(FindShown("confirmManagement")->isEnabled());
    Fill("managementText", "ب" + QString(5000, QChar(0x64E)));
    Tap("confirmManagement");
    Expect("a letter with many marks", [&] { return Bridge().PinnedMessage().startsWith("ب"); });
    Tap("pinMessage");
    Fill("managementText", "ساعت نُه شروع می‌کنیم");
    Look("management-pin");
    Tap("confirmManagement");
    Expect("the pin", [&] { return Bridge().PinnedMessage() == "ساعت نُه شروع می‌کنیم"; });

    Tap("lockHands");
    Expect("the lock", [&] { return Bridge().IsHandUpLocked(); });
    Tap("roomChairs");
    Tap("A2");
    Look("management-chairs");
    Tap("confirmManagement");
    Expect("the chair", [] { return DynamicRoomManager::instance->activeChairID == 76; });
    Tap("roomBackground");
    Tap("background2");
    Tap("confirmBackground");
    Expect("the background", [] { return DynamicRoomManager::instance->activeConfigID == 2; });
    Tap("lobbyControls");
    Look("management-controls");
    Tap("چیدمان شروع بازی: ترتیبی");
    Expect("random seats", [&] { return room->Plan().randomSeats; });
    Key(Qt::Key_Escape);
    Look("management-lobby");
    EXPECT_TRUE(Shows("ساعت نُه شروع می‌کنیم"));

    Tap("back");
    Tap("sortRooms");
    Look("management-sort");
    Tap("شلوغ‌ترین اتاق‌ها");
    EXPECT_EQ(Bridge().SortMode(), RoomSortMode::Popular);
    Tap("sortRooms");
    Reach("بالاترین امتیاز");
    Page::Tell(Page::RoomEntry);
    EXPECT_FALSE(FindShown("بالاترین امتیاز"));
}

TEST_F(ManagementTest, AllDesignsOfChairsAreListedInOneGo) {
    Tap("manageRoom");
    RoomManagementState all = *Bridge().Current();
    ++all.Sequence;
    all.ChairIndices.clear();
    for (int chair = 0; chair < RoomChairCatalog::LegacyCount + RoomChairCatalog::NewCount; ++chair)
        all.ChairIndices += chair;
    Send(all);
    int changes = 0;
    QObject listener;
    QObject::connect(Find<RoomManagementDialog>(), &Component::published, &listener, [&] { ++changes; });
    Tap("roomChairs");
    EXPECT_TRUE(Shows("A47"));
    EXPECT_LT(changes, 10) << "each has all rows made anew";
}

TEST_F(ManagementTest, APinThatTheRoomRefusesIsNotTypedAgain) {
    Tap("manageRoom");
    Tap("pinMessage");
    Fill("managementText", "ساعت نُه شروع می‌کنیم");
    RoomManagementState stale = *Bridge().Current();
    stale.Sequence += 1;
    stale.Revision -= 1;
    Send(stale);
    Tap("confirmManagement");
    ExpectText("درخواست پذیرفته نشد");
    EXPECT_EQ(textOf(FindShown("managementText")), "ساعت نُه شروع می‌کنیم");
    Look("management-pin-refused");
}

TEST_F(ManagementTest, ACommandIsHeardToBeTaken) {
    const auto isHeard = [&] {
        EXPECT_TRUE(WaitFor([] { return !BackgroundWork::Any(); }));
        std::vector<float> block(Mixer::SampleRate / 10);
        Mixer::Current().Render(block);
        return std::ranges::max(block) > 0;
    };
    phone->audible = true;
    Tap("manageRoom");
    EXPECT_FALSE(isHeard());
    Tap("lockHands");
    EXPECT_TRUE(isHeard());
}

TEST_F(ManagementTest, ALobbyThatStandsStillDrawsNothing) {
    Advance(5);
    Look("management-still");
    Advance(5);
    EXPECT_FALSE(QQuickWindowPrivate::get(stage->Window())->dirtyItemList);
}

TEST_F(ManagementTest, WhoGetsTheRoomManagesItFromThenOn) {
    constexpr int emptySeat = 9;
    const Local::Room::Member& heir = room->Members().front();
    Click(SeatCards::CardOf(heir.user.IdInRoom)->element());
    setValue(UserPropertiesManager::instnce->dropdownChangeSeat, "currentIndex", emptySeat);
    Tap("جابه‌جایی");
    Expect("the move", [&] { return heir.user.IdInRoom == emptySeat; });
    driver.Settle();
    Click(SeatCards::CardOf(emptySeat)->element());
    Tap("transferRoom");
    Tap("confirmManagement");
    Expect("the new owner", [&] { return !Bridge().MayManageLobby(); });
    EXPECT_FALSE(Bridge().Send("hand.lock", {.enabled = true}));
    EXPECT_EQ(room->Record().CreatorUsername, heir.user.Username);

    Key(Qt::Key_Escape);
    Tap("joinRoom");
    Expect("a seat", [] { return Network().isJoined(); });
    driver.Settle();
    RoomManagementState next = *Bridge().Current();
    next.Sequence += 1;
    next.CanManageLobby = true;
    next.CreatorUsername = ServerAccount().profile.Username.toUpper();
    Send(next);
    EXPECT_TRUE(FindShown("startGame"));
    Tap("manageRoom");
    EXPECT_TRUE(FindShown("پیام به همه"));
}

TEST_F(ManagementTest, APanelStaysOnlyForAMoveThatCanBeAskedForAgain) {
    constexpr int emptySeat = 9;
    const int seat = room->Members().front().user.IdInRoom;
    UserPropertiesManager& panel = *UserPropertiesManager::instnce;
    Click(SeatCards::CardOf(seat)->element());
    setValue(panel.dropdownChangeSeat, "currentIndex", emptySeat);
    ASSERT_TRUE(Bridge().Send("hand.lock", {.enabled = true}));
    panel.ChangeSeat();
    EXPECT_TRUE(panel.IsActive()) << "Another command is on its way.";
    setValue(panel.dropdownChangeSeat, "currentIndex", seat);
    panel.ChangeSeat();
    EXPECT_FALSE(panel.IsActive()) << "There is nothing to do.";
}

TEST_F(ManagementTest, ThePinnedMessageHidesNothing) {
    Tap("joinRoom");
    Expect("a seat", [] { return Network().isJoined(); });
    for (int seat = Network().MyIdInRoom() + 1; seat < 10; ++seat)
        room->SeatSimulated({.IdInRoom = seat,
                             .Username = QString("guest%1").arg(seat),
                             .DisplayName = QString("مهمان %1").arg(seat + 1)});
    driver.Settle();
    const auto top = [] {
        qreal highest = Stage::DesignSize.height();
        for (const auto& [seat, card] : ZVoip::lobbyItems)
            highest = std::min(highest, boundsOf(card->element()).top());
        return highest;
    };
    const auto pin = [&](const QString& text) {
        ASSERT_TRUE(Bridge().Send("pin.set", {.text = text}));
        Expect("the pin", [&] { return Bridge().PinnedMessage() == text; });
        Advance(0.5);
    };
    const qreal before = top();
    pin("Salam doostan, emshab saat noh shoroo mikonim; lotfan sar vaght bashid!");
    ASSERT_TRUE(FindShown("pinnedMessage"));
    EXPECT_GE(top(), boundsOf(FindShown("pinnedMessage")).bottom());
    EXPECT_FALSE(boundsOf(FindShown("pinnedMessage")).intersects(boundsOf(FindShown("quickAccess"))));
    EXPECT_FALSE(boundsOf(FindShown("lobbyPad")).intersects(boundsOf(CustomRoomManager::instance->txtRoomCount)));
    Look("management-pinned");
    pin("");
    EXPECT_EQ(top(), before);
}

TEST_F(ManagementTest, ALostRightTakesItsMenusAlong) {
    RoomManagementState next = *Bridge().Current();
    const auto rule = [&](bool mayManage) {
        next.Sequence += 1;
        next.CanManageLobby = mayManage;
        Send(next);
    };
    Tap("manageRoom");
    rule(false);
    EXPECT_FALSE(Shows("مدیریت اتاق"));
    rule(true);
    Tap("manageRoom");
    Tap("پیام به همه");
    next.PinnedMessage = "<color=red>VIP</color> << امشب می‌آید >>";
    rule(false);
    EXPECT_FALSE(Shows("پیام به همه"));
    EXPECT_TRUE(Shows("VIP << امشب می‌آید >>"));
    Look("management-privacy");
    Tap("lobbyPrivacy");
    EXPECT_TRUE(Shows("پنهان کردن پیام از تماشاگران: خاموش"));
    EXPECT_FALSE(Shows("چیدمان شروع بازی"));
}

TEST_F(ManagementTest, ARoomWithoutLobbyControlsLeavesItsSwitchesToTheOwner) {
    RoomManagementState next = *Bridge().Current();
    struct Case {
        int controls;
        QString owner;
        bool mayManage, hasMenu, hasSwitches;
    };
    const Case cases[] = {{1, next.CreatorUsername, false, false, false},
                          {0, next.CreatorUsername, false, true, true},
                          {0, "somebody else", true, true, false}};
    for (int scenario = 2; const Case& lobby : cases) {
        next.Sequence += 1;
        next.LobbyControlsVersion = lobby.controls;
        next.CreatorUsername = lobby.owner;
        next.CanManageLobby = lobby.mayManage;
        Send(next);
        EXPECT_EQ(FindShown("manageRoom") != nullptr, lobby.hasMenu) << scenario;
        Network().DoChangeSenario(++scenario);
        driver.Settle();
        EXPECT_EQ(room->Record().SenarioIndex == scenario, lobby.hasSwitches) << scenario;
    }
    Tap("manageRoom");
    CustomRoomManager::instance->RefreshRoomManagementPermissions();
    EXPECT_TRUE(Shows("مدیریت اتاق")) << "The right is still there.";
    Tap("roomBackground");
    EXPECT_TRUE(FindShown("background3")->isEnabled()) << "It is sold, but this room takes it unbought.";
}

TEST_F(ManagementTest, AChangeOfTheOwnTypeCountsAtOnceAndStays) {
    RoomManagementState next = *Bridge().Current();
    next.Sequence += 1;
    next.AccessType = AccessType::SeniorManager;
    next.CreatorUsername = "somebody else";
    Send(next);
    EXPECT_TRUE(Bridge().CanTransferOwnership());
    Send({.Sequence = next.Sequence + 1, .Kind = RoomManagement::StateKind::Access, .AccessType = AccessType::Special});
    EXPECT_FALSE(Bridge().CanTransferOwnership());
    GameManager::instance->ShowServers();
    EXPECT_EQ(GameManager::instance->CashUserData->AccType, AccessType::Special);
}

using StaffTest = RoomsClient;

TEST_F(StaffTest, MayStartTheGameOfAnybodysRoom) {
    ServerAccount().profile.AccType = AccessType::GameManager;
    const Local::Room& room = OpenRoom({.record = {.name = "کافه نادری"}}, 4);
    LaunchToRoomList();
    Tap(Button("connectRoom", room));
    Reach("startGame");
    Tap("joinRoom");
    Expect("a seat", [] { return Network().isJoined(); });
    driver.Settle();
    EXPECT_TRUE(FindShown("startGame"));
}

TEST_F(ManagementTest, ANoticeWaitsForTheGameAndIsShownOnce) {
    Tap("joinRoom");
    Expect("a seat", [] { return Network().isJoined(); });
    Local::RoomDesk& desk = *servers->Get<Local::ManagementService>().DeskOf(*room);
    desk.Announce("تا پایان بازی ده دقیقه مانده است");
    driver.Settle();
    EXPECT_FALSE(Shows("ده دقیقه"));
    driver.StartGame();
    Expect("the notice", [&] { return Shows("ده دقیقه"); });
    Advance(3.5);
    desk.Announce("بازی از سر گرفته شد");
    driver.Settle();
    Expect("the next notice", [&] { return Shows("از سر گرفته") && !Shows("ده دقیقه"); });
    driver.Cut();
    Frames();
    EXPECT_FALSE(Shows("از سر گرفته")) << "it was the room's";
}

TEST_F(ManagementTest, AnUnansweredCommandIsSentThreeTimesAndThenGivenUp) {
    QSet<QString> commands;
    int sent = 0;
    room->Answer(MessageType::RoomManagementRequest, [&](Local::Peer&, const RoomMessage& request) {
        commands.insert(request.Text(0));
        ++sent;
        return true;
    });
    EXPECT_TRUE(Bridge().Send("hand.lock", {.enabled = true}));
    EXPECT_FALSE(Bridge().Send("hand.lock", {.enabled = true})) << "one command at a time";
    for (int second = 0; second < 15; ++second) {
        Advance(1);
        driver.Settle();
    }
    EXPECT_EQ(sent, 3);
    EXPECT_EQ(commands.size(), 1);
    ExpectText("پاسخ فرمان دریافت نشد");
    Expect("a question for the state", [&] { return commands.size() == 2; });
}

TEST_F(ManagementTest, OnlyALaterStateOfThisRoomAndAccountCounts) {
    RoomManagementState next = *Bridge().Current();
    const qint64 sequence = next.Sequence;
    next.PinnedMessage = "x";
    Send(next);
    next.Sequence = sequence + 1;
    next.RoomId = QUuid::createUuid();
    Send(next);
    next.RoomId = Bridge().Current()->RoomId;
    next.Username = "somebody else";
    Send(next);
    room->Broadcast(Message::Create(MessageType::RoomManagementState, QString("rubbish")));
    driver.Settle();
    EXPECT_EQ(Bridge().PinnedMessage(), "");
    next.Username = Bridge().Current()->Username;
    Send(next);
    EXPECT_EQ(Bridge().PinnedMessage(), "x");

    Tap("manageRoom");
    Tap("pinMessage");
    next.Sequence += 1;
    next.CanManageLobby = false;
    Send(next);
    Frames(2);
    EXPECT_FALSE(FindShown("managementText"));
}

} // namespace
} // namespace Dravelin::RoomManagementClient
