#include "core/Files.h"
#include "game/actions/GamePlaySwipeManager.h"
#include "game/actions/PromptPanels.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"
#include "settings/Dal.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "table/cards/GameItem.h"
#include "tests/support/walk/GameClient.h"

#include <QLineF>

#include <filesystem>

namespace Dravelin {
namespace {

using Type = MessageGameType;
using testing::Contains;
using testing::IsEmpty;

constexpr int Detective = 2;
constexpr int Doctor = 4;
constexpr int Boss = 8;

class GameWalk : public GameClient {
public:
    static int OwnSeat() { return Network().MyIdInRoom(); }
    static bool HasResults() { return isShown(UIManager::instance->panelResault); }

    static QSet<int> SeatsWhere(const std::function<bool(const GameItem&)>& holds) {
        QSet<int> seats;
        for (const GameItem* card : Board().Cards()) {
            if (holds(*card))
                seats.insert(card->IdInRoom);
        }
        return seats;
    }
    static QSet<int> ShownDead() { return SeatsWhere(&GameItem::dye); }
    static QSet<int> ShownRoles() { return SeatsWhere(&GameItem::IsShowRoleActivated); }
    static QSet<int> AwayFromHome() {
        return SeatsWhere([](const GameItem& card) { return QLineF({}, card.element()->position()).length() > 1; });
    }

    static Award OwnAward() { return *std::ranges::find(Board().awards, OwnSeat(), &Award::roomIdNumber); }

    void Swipe(QPointF by) {
        const QPointF centre = centreOf(componentInChildren<GamePlaySwipeManager>(Board().SwipeUI)->center);
        Drag(centre, centre + by);
        driver.Settle();
    }

    /// The next start finds the device as it is now, without anything that a quitting client still writes.
    void KillAndRelaunch() {
        QTemporaryDir folder;
        std::filesystem::copy(dataFolder.path().toStdString(), folder.path().toStdString(),
                              std::filesystem::copy_options::recursive);
        driver.Room().CutAll();
        stage->Quit();
        dataFolder.swap(folder);
        SetDataFolder(dataFolder.path());
        Relaunch();
    }
};

TEST_F(GameWalk, ACitizenPlaysAQuickMatchToItsResults) {
    LaunchToMainPage();
    StartQuickMatch(0, Detective);
    const LoginData before = ServerAccount().profile;
    Look("walk-citizen-01-cards");
    Click("btnCardSelectRole5");
    Advance(1.5);
    EXPECT_TRUE(Shows("کارآگاه"));
    Look("walk-citizen-02-reveal");

    WatchUntil("the own introduction", [] { return Board().HasFloor(); });
    EXPECT_TRUE(Shows("معارفه"));
    EXPECT_FALSE(Token(Type::Chalenge));
    PlayUntil("the next speaker", [] { return Board().SelectdPlayer == OwnSeat() + 1; });
    Advance(0.8);
    Look("walk-citizen-03-introduction");

    WatchUntil("the deraz's time", [] { return Board().time == GameTime::DerazTeam; });
    EXPECT_THAT(ShownRoles(), IsEmpty());
    WatchUntil("the ability", [&] { return Token(Type::QueryKaragah); });
    const int suspect = TargetFor(Type::QueryKaragah);
    Drop(Type::QueryKaragah, suspect);
    Look("walk-citizen-04-night");
    Confirm(Type::QueryKaragah);
    EXPECT_TRUE(Shows("پاسخ استعلام"));
    Look("walk-citizen-05-answer");

    WatchUntil("the first speaker", [] { return Board().NumberDay == 2 && Board().SelectdPlayer >= 0; });
    Swipe({220, 0});
    WatchUntil("the challenge", [] { return Board().GotChanleng; });
    Look("walk-citizen-06-challenge");
    PlayUntil("the vote", [&] { return FindShown("رأی می‌دهم"); });
    Advance(2);
    driver.Settle();
    Look("walk-citizen-07-vote");
    driver.TakeSent();
    Click("رأی می‌دهم");
    EXPECT_THAT(driver.TakeCommands(), Contains(MessageGame::CreateMessageVote(Board().SelectdPlayer, true)));

    PlayUntil("the inquiry's result", [&] { return Board().panels->panelJavabEstelam->IsActive(); });
    Look("walk-citizen-08-inquiry");
    PlayUntil("the winner", [] { return ShownRoles().size() == Board().Cards().size(); });
    Look("walk-citizen-09-finale");
    PlayToResults();
    Look("walk-citizen-10-results");
    const Award award = OwnAward();
    EXPECT_EQ(award.RoleID, Detective);
    EXPECT_EQ(Board().WorksList[OwnSeat()].value(0).targetId, suspect);
    EXPECT_FALSE(Dal::GetBackToGameActivated());

    LeaveResults();
    Expect("the cups won", [&] { return GameState::instance->CashUserData->Cup == before.Cup + award.countCup; });
    Expect("the room's end", [&] { return Games().Rooms().isEmpty(); });
}

TEST_F(GameWalk, TheBossLeadsTheDerazAndTheNextGameKnowsNothingOfIt) {
    LaunchToMainPage();
    StartOwnRoom(GameMode::Sherlook, 16, Boss);
    Click("btnCardSelectRole0");
    Advance(1.5);
    Look("walk-deraz-01-reveal");

    PlayUntil("the shot", [&] { return Token(Type::FireDeraz); });
    const QSet<int> team = ShownRoles();
    ASSERT_EQ(team.size(), 5);
    Drop(Type::FireDeraz, std::ranges::min(team - QSet{OwnSeat()}));
    EXPECT_THAT(Board().Actions, IsEmpty());
    Advance(1);
    const int victim = TargetFor(Type::FireDeraz);
    Drop(Type::FireDeraz, victim);
    Look("walk-deraz-02-night");
    Confirm(Type::FireDeraz);
    Look("walk-deraz-03-echo");

    WatchUntil("the night's news", [&] { return Shows("دیشب"); });
    EXPECT_THAT(ShownRoles(), IsEmpty());
    Look("walk-deraz-04-dawn");

    WatchUntil("a request for a challenge", [] { return Board().HasFloor() && !Board().challengeAskers.isEmpty(); });
    const int asker = *Board().challengeAskers.begin();
    const int accused = std::ranges::min(SeatsWhere(std::not_fn(&GameItem::dye)) - team - QSet{asker});
    Drop(Type::Hate, accused);
    driver.Settle();
    EXPECT_TRUE(isShown(Card(accused).ActHate));
    Look("walk-deraz-05-day");
    Drop(Type::Chalenge, asker);
    PlayUntil("another speaker", [] { return Board().SelectdPlayer >= 0 && !Board().HasFloor(); });
    EXPECT_EQ(Board().SelectdPlayer, asker);

    PlayUntil("a verdict", [&] { return Shows("با رأی شهر"); });
    const qsizetype dead = ShownDead().size();
    PlayUntil("the next death", [&] { return ShownDead().size() > dead; });
    Look("walk-deraz-06-verdict");
    PlayToResults();
    Look("walk-deraz-07-results");
    EXPECT_TRUE(OwnAward().FanDeraz);
    EXPECT_EQ(Board().WorksList[OwnSeat()].value(0).targetId, victim);

    Click("closeResults");
    StartQuickMatch(3, Doctor);
    PickRole();
    EXPECT_EQ(Board().Cards().size(), driver.Room().PlayerSeats().size());
    EXPECT_THAT(ShownDead() + ShownRoles() + AwayFromHome(), IsEmpty());
    EXPECT_EQ(Board().WinnerID, -1);
    EXPECT_FALSE(FindShown("خروج از بازی"));
    EXPECT_TRUE(Shows("پزشک"));
    Look("walk-second-game");
    PlayToResults();
    EXPECT_EQ(OwnAward().RoleID, Doctor);
    for (const WorkDetail& work : Board().WorksList[OwnSeat()])
        EXPECT_EQ(work.action, Type::RescuePezeshk);
}

TEST_F(GameWalk, ACutLinkAndAKilledClientBothComeBackToTheRunningGame) {
    LaunchToMainPage();
    StartOwnRoom(GameMode::Takavar, 12, Doctor);
    PickRole();
    PlayUntil("the second night", [&] { return Board().NumberDay == 2 && Token(Type::RescuePezeshk); });
    QSet<int> dead = ShownDead();
    ASSERT_THAT(dead, testing::Not(IsEmpty()));

    const int patient = TargetFor(Type::RescuePezeshk);
    Drop(Type::RescuePezeshk, patient);
    driver.Cut();
    Look("walk-return-1-cut");
    driver.Reconnect();
    EXPECT_EQ(Board().time, GameTime::CitizenTeam);
    EXPECT_EQ(ShownDead(), dead);
    EXPECT_EQ(Board().parentAction->childItems().size(), 1);
    Drop(Type::RescuePezeshk, patient);
    Look("walk-return-2-night");
    driver.TakeSent();
    Confirm(Type::RescuePezeshk);
    EXPECT_THAT(driver.TakeCommands(), Contains(MessageGame::CreateMessageRescuePezeshk(patient)));

    PlayUntil("the own turn", [&] { return Token(Type::Chalenge); });
    const int seat = OwnSeat();
    dead = ShownDead();
    KillAndRelaunch();
    Reach("backToGame");
    Look("walk-return-3-offer");
    Click("backToGame");
    Reach("پایان نوبت");
    driver.Settle();
    Look("walk-return-4-day");
    EXPECT_EQ(Board().time, GameTime::Day);
    EXPECT_EQ(Board().NumberDay, 3);
    EXPECT_EQ(ShownDead(), dead);
    EXPECT_EQ(AwayFromHome(), QSet{seat});
    EXPECT_TRUE(Token(Type::Chalenge));
    EXPECT_TRUE(Shows("پزشک"));

    PlayToResults();
    EXPECT_EQ(OwnAward().RoleID, Doctor);
}

TEST_F(GameWalk, ARunningGameIsWatchedToItsEnd) {
    Games().StartSimulation();
    LaunchToMainPage();
    Local::Room& room = **std::ranges::find_if(Games().Rooms(), &Local::Room::Game);
    driver.Use(room);
    Advance(90, 0.3);
    Tap("runningGames");
    Tap("watchGame");
    Reach("شما تماشاگر این بازی هستید");
    WatchUntil("a vote", [&] { return Shows("چه کسی به"); });
    Advance(3);
    EXPECT_TRUE(Shows("رأی‌گیری"));
    driver.Settle();
    Look("walk-viewer");
    EXPECT_THAT(Board().parentAction->childItems(), IsEmpty());
    WatchUntil("the results", HasResults);
    EXPECT_TRUE(Shows("شما تماشاگر این بازی بودید"));
    Look("walk-viewer-results");
    Click("closeResults");
    ReachMainPage();
}

} // namespace
} // namespace Dravelin
