#include "localserver/rooms/Room.h"
#include "management/RoomManagementClientBridge.h"
#include "protocol/AccessType.h"
#include "table/cards/GameItem.h"
#include "talk/room/ZVoip.h"
#include "tests/support/walk/GameClient.h"

namespace Dravelin {
namespace {

using RoomManagementClient::RoomManagementClientBridge;
using RoomManagementClient::RoomManagementGameState;

/// A person moderates a game, by pointer alone.
class ManagementWalk : public GameClient, public testing::WithParamInterface<int> {
public:
    static RoomManagementClientBridge& Bridge() { return *RoomManagementClientBridge::Active; }
    static const RoomManagementGameState& Game() { return *Bridge().Current()->Game; }

    /// From the main page into a running game of the player's own room, on a moderator's seat.
    void Moderate(int scenario) {
        LaunchToMainPage();
        driver.Use(OpenRoom({.record = {.name = "میز خودمان",
                                        .MaxUser = 10,
                                        .CreatorUsername = ServerAccount().profile.Username,
                                        .SenarioIndex = scenario}},
                            9));
        OpenRoomList();
        Tap(Button("connectRoom", driver.Room()));
        Tap("joinRoom");
        Expect("a seat", [] { return Network().isJoined(); });
        driver.Settle();
        Click(ZVoip::CardOf(Network().MyIdInRoom())->element());
        Tap("تعیین گرداننده");
        Expect("the moderator's seat", [] { return Seats::IsModerator(Network().MyIdInRoom()); });
        driver.Settle();
        Tap("startGame");
        Tap("yes");
        WatchUntil("a speaker", [] { return Board().SelectdPlayer >= 0; });
    }
    /// Gives a command from the panel on that player, which stays open.
    void Command(const QString& action) {
        Tap(action);
        Tap("confirmManagement");
        driver.Settle();
    }
};

TEST_P(ManagementWalk, AModeratorSteersTheGame) {
    const QString picture = QString("walk-steer-%1-").arg(GetParam());
    Moderate(GetParam());
    Click("pauseGame");
    Expect("the pause", [] { return Game().ClockPaused; });
    Look(picture + "board");
    EXPECT_FALSE(FindShown("pauseGame"));

    static constexpr int player = 3;
    const int before = Bridge().RemainingMs();
    Click(Card(player).element());
    Look(picture + "player");
    Command("game.time.add");
    Expect("ten seconds more", [&] { return Bridge().RemainingMs() == before + 10'000; });
    Command("game.vote.add-day");
    Command("game.kill-night.add");
    Expect("the limits", [] { return Game().Limits.size() == 1; });
    Key(Qt::Key_Escape);

    Tap("gameLimits");
    Reach("بازیکن 4 — خروج پایان شب؛ لغو");
    Look(picture + "limits");
    Tap("بازیکن 4 — رأی: 1 روز؛ رفع");
    Expect("the vote's return", [] { return Game().Limits.first().VoteDays == 0; });
    EXPECT_FALSE(Shows("رأی: 1 روز"));
    Key(Qt::Key_Escape);

    Tap("resumeGame");
    Expect("the game", [] { return !Game().ClockPaused; });
    Click(Card(player).element());
    Command("game.phase.next");
    Key(Qt::Key_Escape);
    WatchUntil("the night", [] { return Board().IsNight(); });
    Look(picture + "night");
    WatchUntil("the player's end", [] { return Board().dyeList.contains(player); });
    EXPECT_THAT(Game().Limits,
                testing::Each(testing::Field(&RoomManagement::RoomPlayerManagementState::KillNightPending, false)));
}

TEST_P(ManagementWalk, AModeratorWhoHasLeftComesBackToTheSameSeat) {
    Moderate(GetParam());
    const int seat = Network().MyIdInRoom();
    Tap("خروج از بازی");
    Tap("yes");
    Reach("backToGame");
    Look(QString("walk-steer-%1-back").arg(GetParam()));
    Click("backToGame");
    Expect("the game", [] { return Network().isJoined() && Network().phase == Phase::Game; });
    EXPECT_EQ(Network().MyIdInRoom(), seat);
    Reach("pauseGame");
}

TEST_F(GameClient, StaffThatWatchesANewerGamePausesIt) {
    ServerAccount().profile.AccType = AccessType::GameManager;
    Local::Room& room = OpenRoom({.record = {.MaxUser = 10, .SenarioIndex = GameMode::FirstNewer}}, 10);
    ASSERT_TRUE(room.StartGame());
    LaunchToMainPage();
    driver.Use(room);
    Tap("runningGames");
    Tap("watchGame");
    Tap("pauseGame");
    Reach("resumeGame");
    Advance(3);
    driver.Settle();
    EXPECT_TRUE(Shows("بازی متوقف است"));
}

INSTANTIATE_TEST_SUITE_P(Scenarios, ManagementWalk, testing::Values(GameMode::Takavar, GameMode::FirstNewer));

} // namespace
} // namespace Dravelin
