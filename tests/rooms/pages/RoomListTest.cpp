#include "rooms/list/RoomList.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Lobby.h"
#include "localserver/rooms/Room.h"
#include "protocol/interaction/InteractionCodec.h"
#include "protocol/management/RoomManagement.h"
#include "rooms/list/RoomItem.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;

class RoomListTest : public RoomsClient {
public:
    static RoomDefenation Record(int id, const QString& name, int score, int scenario = 0) {
        return {.name = name,
                .id = id,
                .MaxUser = 10,
                .userCount = 3,
                .Adress = "127.0.0.1",
                .TcpPort = 1,
                .CreatorUsername = "host",
                .SenarioIndex = scenario,
                .CreatorDisplayname = "میزبان",
                .roomIdentity = QUuid(id + 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0),
                .score = score,
                .displayName = name};
    }

    void Announce(const QList<RoomDefenation>& rooms, QStringList records = {}) {
        std::ranges::transform(rooms, std::back_inserter(records), &RoomDefenation::ToText);
        Games().LobbyServer().Peers().first()->Send(Message::Create(MessageType::RoomList, records));
        driver.Settle();
    }

    /// As on a server that gives the player no choice of orders.
    static void WithoutDirectory() { Network().neighbours.management = std::make_shared<RoomManagementNeighbour>(); }

    QStringList Listed() const {
        QStringList names;
        std::ranges::transform(Find<RoomList>()->Listed(), std::back_inserter(names), &RoomDefenation::displayName);
        return names;
    }

    RoomItem& Row(int id) { return *componentOf<RoomItem>(Reach(QString("room%1").arg(id))); }
};

TEST_F(RoomListTest, ListsOwnRoomsFirstThenByScoreAndKeepsToTheFilters) {
    for (const int newer : {8, 9})
        Games().scenarios.erase(newer);
    LaunchToRoomList();
    WithoutDirectory();
    // The list shows it as "high cafe شب های".
    const QString high = "high cafe <b>شب</b>\u200Cهاي";
    RoomDefenation own = Record(1, "mine", 5, GameMode::Jack);
    own.CreatorUsername = ServerAccount().profile.Username.toUpper();
    Announce({Record(2, "low Cafe", 10), own, Record(3, "newer", 99, 9), Record(4, high, 50, GameMode::Fact),
              Record(5, "personal", 1, 8)},
             {"a|damaged|record"});
    EXPECT_THAT(Listed(), ElementsAre("mine", high, "low Cafe", "personal"));
    EXPECT_EQ(textOf(Row(5).txtSenario), "سناریو شخصی");
    EXPECT_EQ(textOf(Row(5).txtUserCount), "10/3");
    EXPECT_TRUE(isShown(Row(1).btnDelete));
    EXPECT_FALSE(isShown(Row(2).btnDelete));

    Click("roomFilters");
    Click("scenario4");
    EXPECT_THAT(Listed(), ElementsAre(high, "low Cafe"));
    Fill("roomSearch", "cafe");
    EXPECT_THAT(Listed(), ElementsAre(high));
    Fill("roomSearch", "شب های");
    EXPECT_THAT(Listed(), ElementsAre(high));

    Click("back");
    OpenRoomList();
    Click("roomFilters");
    EXPECT_EQ(textOf(FindShown("roomSearch")), "");
    EXPECT_TRUE(isChecked(FindShown("scenario4")));
}

TEST_F(RoomListTest, HostileNamesStayInsideTheirRows) {
    LaunchToRoomList();
    const QStringList names{QString("اتاق خیلی بلند ").repeated(30),
                            "",
                            "<size=64><b>WWWWWWWWWWWWWWWWWWWWWWWWWW</b></size>",
                            "<img src=x> &amp; <color=red>سرخ</color>",
                            QString("😀🎲").repeated(40) + "\n\nx",
                            "abc سلام 123 \u202Eevil"};
    QList<RoomDefenation> rooms;
    for (const QString& name : names) {
        RoomDefenation room = Record(int(rooms.size()), name, 2'000'000'000 >> (6 * rooms.size()), int(rooms.size()));
        room.CreatorDisplayname = name;
        room.BlueSign = true;
        room.IsPublic = false;
        room.phase = room.id == 3 ? Phase::Resault : Phase::lobby;
        rooms.append(room);
    }
    Announce(rooms);
    Look("room-list-hostile");

    for (int id = 0; id < 5; ++id) {
        const RoomItem& row = Row(id);
        EXPECT_FALSE(boundsOf(row.txtUserCount).intersects(boundsOf(row.txtRoomName))) << id;
        for (const QQuickItem* part : {row.imgPublic, row.imgBlueTick, row.txtCreatorName}) {
            EXPECT_TRUE(boundsOf(row.element()).contains(boundsOf(part))) << id;
            EXPECT_FALSE(boundsOf(row.txtUserCount).intersects(boundsOf(part))) << id;
        }
        EXPECT_EQ(isShown(row.btnConnectToRoom), id != 3);
        EXPECT_EQ(isShown(row.goPhase), id == 3);
    }
}

TEST_F(RoomListTest, ARefreshKeepsTheScrollPositionAndOnlyRowsInSightExist) {
    LaunchToRoomList();
    QList<RoomDefenation> rooms;
    for (int id = 0; id < 1000; ++id)
        rooms.append(Record(id, QString("room %1").arg(id), -id));
    Announce(rooms);
    QQuickItem* view = FindShown("roomList");
    setValue(view, "contentY", 264 * 500 + 7);
    Frames();
    const QRectF place = boundsOf(Row(502).element());

    rooms.resize(900);
    rooms[502].userCount = 9;
    Announce(rooms);
    EXPECT_EQ(boundsOf(Row(502).element()), place);
    EXPECT_EQ(textOf(Row(502).txtUserCount), "10/9");
    EXPECT_LT(componentsInChildren<RoomItem>(view).size(), 20);

    rooms.resize(2);
    Announce(rooms);
    Advance(1);
    EXPECT_TRUE(boundsOf(view).contains(boundsOf(Row(0).element())));
}

TEST_F(RoomListTest, EqualScoresAreShuffledAtEveryOpeningButNotByTheServersUpdates) {
    for (int count = 0; count < 20; ++count)
        OpenRoom({.record = {.name = QString::number(count)}});
    LaunchToMainPage();
    WithoutDirectory();
    OpenRoomList();
    const QStringList first = Listed();
    Games().Rooms().first()->SeatSimulated();
    driver.Settle();
    EXPECT_EQ(Listed(), first);

    Click("back");
    OpenRoomList();
    EXPECT_NE(Listed(), first);
    EXPECT_THAT(Listed(), testing::UnorderedElementsAreArray(first));
}

TEST_F(RoomListTest, APressThatBeganOnOneRoomDoesNotEndOnAnother) {
    ServerAccount().profile.AccType = 2;
    LaunchToRoomList();
    for (const char* button : {"deleteRoom1", "connectRoom1"}) {
        Announce({Record(1, "first", 5)});
        Press(centreOf(Reach(button)));
        Announce({Record(2, "second", 5)});
        Release();
        EXPECT_FALSE(FindShown("yes"));
        EXPECT_FALSE(Network().roomConnection);
    }
}

TEST_F(RoomListTest, ALostLobbyLinkIsShownAndComesBackWithTheFiltersKept) {
    OpenRoom({.record = {.name = "کافه نادری"}});
    LaunchToRoomList();
    Fill("roomSearch", "کافه");
    Games().LobbyServer().CutAll();
    ASSERT_TRUE(WaitFor([&] { return Shows("در حال اتصال دوباره"); }));
    Look("room-list-reconnecting");
    Expect("the link", [&] { return !Shows("در حال اتصال دوباره"); });
    EXPECT_EQ(textOf(FindShown("roomSearch")), "کافه");
    EXPECT_THAT(Listed(), ElementsAre("کافه نادری"));
}

TEST_F(RoomListTest, AServerThatCannotBeReachedOffersAnotherTry) {
    LaunchToMainPage();
    Games().LobbyServer().Stop();
    OpenRoomList();
    Reach("تلاش دوباره");
    Look("room-list-failed");

    Local::GameServers other(*servers);
    Network().ServerPort = other.LobbyServer().Port();
    Click("تلاش دوباره");
    ExpectText("هنوز اتاقی باز نشده");
}

TEST_F(RoomListTest, CallsAServerEmptyOnlyOnceItHasListedItsRooms) {
    Games().LobbyServer().intercept = [](Local::Peer&, const QString& message) {
        return message == Message::Create(MessageType::GetRoomList);
    };
    LaunchToRoomList();
    EXPECT_FALSE(Shows("هنوز اتاقی باز نشده"));
    Announce({});
    EXPECT_TRUE(Shows("هنوز اتاقی باز نشده"));
}

TEST_F(RoomListTest, MarksTheRoomsOfACompetition) {
    LaunchToRoomList();
    const RoomDefenation official = Record(1, "official", 2);
    Announce({official, Record(2, "friendly", 1)});
    const RoomManagement::RoomManagementState directory{
        .Sequence = 1'000,
        .Kind = RoomManagement::StateKind::Directory,
        .Username = ServerAccount().profile.Username,
        .Rooms = {{.CompetitionKind = "official", .RoomId = official.roomIdentity}},
        .DirectoryId = QUuid::createUuid()};
    Games().LobbyServer().Peers().first()->Send(
        Message::Create(MessageType::RoomManagementState,
                        NewScenariosClient::InteractionCodec::Encode(directory, RoomManagement::MaximumStateBytes)));
    driver.Settle();
    Look("room-list-competition");
    EXPECT_TRUE(FindShown("competition1"));
    EXPECT_FALSE(FindShown("competition2"));
}

} // namespace
} // namespace Dravelin
