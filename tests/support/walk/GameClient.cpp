/*
 * Plays simulated games through the client's own interface, from entering a room to closing the
 * results. The role is stored under the player's username before the room is entered, and the
 * driver is then pointed at the server's side of that room. WatchUntil is the clock of the game:
 * it lets time pass in small steps and settles the links after each. PlayUntil hooks MakeAMove
 * into that loop, so that moves are made between checks.
 */
#include "tests/support/walk/GameClient.h"

#include "game/actions/Ability.h"
#include "game/actions/ItemMoveSelect.h"
#include "localserver/game/SimulatedGames.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"
#include "shell/UIManager.h"
#include "table/cards/GameItem.h"

namespace Dravelin {
namespace {

constexpr double StepSeconds = 0.3;
constexpr double LongestGameSeconds = 1800;

QString TitleOf(MessageGameType ability) {
    return QString::fromUtf8(Ability::Find(ability)->title);
}

} // namespace

void GameClient::StartQuickMatch(int choice, int role) {
    servers->Get<Local::SimulatedGames>().roles[ServerAccount().profile.Username] = role;
    Tap("quickMatch");
    Tap("quickMatch" + QString::number(choice));
    Expect("a seat", [] { return Network().isJoined(); });
    // The newest room in the server's list is taken to be the one that the match led to.
    driver.Use(*Games().Rooms().last());
    AwaitReveal();
}

void GameClient::EnterOwnRoom(int scenario, int players, int role) {
    const QString username = ServerAccount().profile.Username;
    servers->Get<Local::SimulatedGames>().roles[username] = role;
    // One seat is left for the player: a room for 10 gets 9 simulated players.
    driver.Use(OpenRoom(
        {.record = {.name = "میز خودمان", .MaxUser = players, .CreatorUsername = username, .SenarioIndex = scenario}},
        players - 1));
    OpenRoomList();
    Tap(Button("connectRoom", driver.Room()));
    Tap("joinRoom");
    Reach("startGame");
}

void GameClient::StartOwnRoom(int scenario, int players, int role) {
    EnterOwnRoom(scenario, players, role);
    StartOwnGame();
}

void GameClient::StartOwnGame() {
    Tap("startGame");
    Tap("yes");
    AwaitReveal();
}

void GameClient::AwaitReveal() {
    WatchUntil("the role reveal", [] { return isShown(UIManager::instance->panelRoleView); });
}

void GameClient::PickRole() {
    Tap("btnCardSelectRole3");
    WatchUntil("the board", [] { return !isShown(UIManager::instance->panelRoleView); });
}

// The condition is checked before any time passes, so one that holds already returns at once.
// Settling after each step means that the next check sees the messages of that step handled.
void GameClient::WatchUntil(const QString& what, const std::function<bool()>& condition) {
    for (const double end = Time::Real() + LongestGameSeconds; !condition(); driver.Settle()) {
        // Once the game has reached its results or the time is up, Expect takes over. It still
        // waits for a condition that is about to hold, such as the results panel opening, and
        // throws with a picture if it does not come.
        if (Time::Real() > end || Network().phase == Phase::Resault)
            return Expect(what, condition);
        Advance(StepSeconds, StepSeconds);
    }
}

// The move is a side effect of a failed check. Once the condition holds, no further move is made,
// so the board stays as the test wanted it.
void GameClient::PlayUntil(const QString& what, const std::function<bool()>& condition) {
    WatchUntil(what, [&] {
        if (condition())
            return true;
        MakeAMove();
        return false;
    });
}

void GameClient::PlayToResults() {
    PlayUntil("the results", [] { return isShown(UIManager::instance->panelResault); });
}

void GameClient::LeaveResults() {
    Reach("resultRows");
    Key(Qt::Key_Back);
    // The rating is not shown after every game; only when it is does it need a Back of its own
    // before the scoreboard can be closed.
    if (FindShown("skipRating"))
        Key(Qt::Key_Back);
    Click("closeResults");
    ReachMainPage();
}

// The board's action area tells what is asked. A token at night is an ability to use, and a token
// by day means the player's own turn, which is ended. Content without a token is taken as a vote.
// An empty area asks nothing, so nothing is done.
void GameClient::MakeAMove() {
    const auto* token = componentInChildren<ItemMoveSelect>(Board().parentAction);
    if (token && Board().IsNight()) {
        const MessageGameType ability = token->ActionType;
        Drop(ability, TargetFor(ability));
        Confirm(ability);
    } else if (token) {
        Click("پایان نوبت");
    } else if (!Board().parentAction->childItems().isEmpty()) {
        Click("رأی می‌دهم");
    }
}

QQuickItem* GameClient::Token(MessageGameType ability) const {
    return FindShown("token " + TitleOf(ability));
}

// Takes the first card in board order that is not dead, not the player's own and not barred for
// this ability. With the player on 2, card 0 dead and 1 barred, that is 3. An ability without an
// entry bars nobody.
int GameClient::TargetFor(MessageGameType ability) const {
    const QList<int> barred = Board().limitsIdInRoom.value(MessageGame::NameOf(ability));
    for (const GameItem* card : Board().Cards()) {
        if (!card->dye && card->IdInRoom != Network().MyIdInRoom() && !barred.contains(card->IdInRoom))
            return card->IdInRoom;
    }
    throw std::runtime_error("The ability has no target.");
}

void GameClient::Drop(MessageGameType ability, int seat) {
    ScrollIntoView(Token(ability)->parentItem());
    // The centres are taken only after the scroll, which may have moved the token.
    Drag(centreOf(Token(ability)), centreOf(Card(seat).element()));
    Advance(0.5, 0.1);
}

void GameClient::Confirm(MessageGameType ability) {
    Click("confirm " + TitleOf(ability));
    driver.Settle();
}

} // namespace Dravelin
