#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"
#include "settings/Dal.h"
#include "shell/UIManager.h"
#include "tests/support/walk/GameClient.h"

namespace Dravelin {
namespace {

constexpr int Doctor = 4;
const QString WayOut = "خروج از بازی";

class LostLinkWalk : public GameClient {
public:
    LostLinkWalk() { Games().isStrict = true; }

    void Enter() {
        const QString username = ServerAccount().profile.Username;
        driver.Use(OpenRoom({.record = {.name = "میز خودمان", .MaxUser = 10, .CreatorUsername = username}}, 9));
        OpenRoomList();
        Tap(Button("connectRoom", driver.Room()));
        Reach("joinRoom");
    }
    void AskForASeat() {
        Enter();
        driver.roomAnswers = false;
        Click("joinRoom");
    }
    void SitDown() {
        Enter();
        Click("joinRoom");
        Expect("a seat", [] { return Network().isJoined(); });
        driver.Settle();
    }
    void AskForTheGame() {
        SitDown();
        Tap("startGame");
        Tap("yes");
        driver.Settle();
    }
    void GetARole() { StartOwnRoom(GameMode::Takavar, 10, Doctor); }
    void PlayByDay() {
        GetARole();
        PickRole();
    }
    void PlayByNight() {
        PlayByDay();
        PlayUntil("the night", [] { return Board().IsNight(); });
    }
    void HearTheWinner() {
        PlayByDay();
        driver.PushCommands({"win`0", "wks`{}"});
    }
    void SeeTheResults() {
        HearTheWinner();
        driver.PushCommand("awd`[]");
        driver.Room().FinishGame();
        driver.Settle();
    }

    /// The room's game begins, if it has not, and ends without the player.
    void LoseTheLinkUntilTheGameIsOver() {
        Local::Room& room = driver.Room();
        QObject outage;
        QObject::connect(&room, &Local::FrameServer::peerOpened, &outage, [](Local::Peer& peer) { peer.CutAfter(0); });
        driver.Cut();
        driver.roomAnswers = true;
        if (!room.Game() && !room.StartGame())
            return;
        Expect("the room's game", [&] { return room.CurrentPhase() == Phase::Game; });
        room.FinishGame();
    }

    /// Where the player can go on from; "stuck" where that is impossible.
    QString Place() const {
        const UIManager& ui = *UIManager::instance;
        if (ui.GetLoaderVisible())
            return "stuck";
        if (FindShown("closeResults"))
            return "results";
        if (!isShown(ui.panelGame))
            return FindShown("back") ? "lobby" : "stuck";
        if (FindShown(WayOut))
            return "way out";
        return driver.Room().CurrentPhase() == Phase::Game && Network().IsRoomLinkUp() ? "game" : "stuck";
    }

    void GoHome() {
        Expect("the end of the role reveal", [] { return !isShown(UIManager::instance->panelRoleView); });
        const QString place = Place();
        if (place == "game")
            driver.Room().FinishGame();
        if (place == "lobby") {
            Tap("back");
            Tap("leaveRoom");
            Tap("back");
        } else {
            Tap(place == "results" ? "closeResults" : WayOut);
        }
        ReachMainPage();
        Games().RemoveRoom(driver.Room());
    }
};

TEST_F(LostLinkWalk, LeavesThePlayerInTheGameOrOnAPageWithAWayOn) {
    struct Moment {
        const char* name;
        void (LostLinkWalk::*reach)();
        QString afterABlip;
        QString afterTheGame;
    };
    const Moment moments[] = {
        {"joining", &LostLinkWalk::AskForASeat, "lobby", "lobby"},
        {"lobby", &LostLinkWalk::SitDown, "lobby", "lobby"},
        {"loading", &LostLinkWalk::AskForTheGame, "game", "lobby"},
        {"reveal", &LostLinkWalk::GetARole, "game", "way out"},
        {"day", &LostLinkWalk::PlayByDay, "game", "way out"},
        {"night", &LostLinkWalk::PlayByNight, "game", "way out"},
        {"the end", &LostLinkWalk::HearTheWinner, "game", "way out"},
        {"results", &LostLinkWalk::SeeTheResults, "results", "results"},
    };
    LaunchToMainPage();
    for (const Moment& moment : moments) {
        for (const bool isLong : {false, true}) {
            SCOPED_TRACE(
                QString("%1, %2").arg(moment.name, isLong ? "until the game is over" : "briefly").toStdString());
            (this->*moment.reach)();
            if (isLong)
                LoseTheLinkUntilTheGameIsOver();
            else
                driver.Cut();
            driver.roomAnswers = true;
            driver.Reconnect();
            for (const double end = Time::Real() + RoomConnection::SnapshotSeconds + 1; Time::Real() < end;) {
                Advance(0.5, 0.25);
                driver.Settle();
            }
            EXPECT_EQ(Place(), isLong ? moment.afterTheGame : moment.afterABlip);
            GoHome();
            EXPECT_FALSE(Dal::GetBackToGameActivated()) << "a game that is over must not be offered again";
        }
    }
}

} // namespace
} // namespace Dravelin
