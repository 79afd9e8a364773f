#pragma once

#include "game/board/GamePlayManager.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin {

/// The whole client in the simulated games of the local servers, played by pointer. The games are the same in each run.
class GameClient : public RoomsClient {
public:
    /// From the main page through a quick match to the role reveal, with this role.
    void StartQuickMatch(int choice, int role);
    /// From the main page into the lobby of a new room of the player's own.
    void EnterOwnRoom(int scenario, int players, int role);
    /// The same, and on to the role reveal: the player starts the game.
    void StartOwnRoom(int scenario, int players, int role);
    /// From the lobby of the player's own room to the role reveal.
    void StartOwnGame();
    /// Picks a card, and waits for the board.
    void PickRole();

    /// Lets the game run until the condition holds, and does nothing.
    void WatchUntil(const QString& what, const std::function<bool()>& condition);
    /// The same, but ends each turn at once, votes against everybody, and uses every night's first ability.
    void PlayUntil(const QString& what, const std::function<bool()>& condition);
    void PlayToResults();
    /// Closes the scoreboard, which opens by itself, and all that follows it, down to the main page.
    void LeaveResults();

    static GamePlayManager& Board() { return *GamePlayManager::instance; }
    static GameItem& Card(int seat) { return Board().CardAt(seat); }
    /// The disc of the ability's token; none when no tray has one.
    QQuickItem* Token(MessageGameType ability) const;
    /// The first living other player whom the offer does not rule out.
    int TargetFor(MessageGameType ability) const;
    /// Drags the token onto the seat's card, and lets it come to rest.
    void Drop(MessageGameType ability, int seat);
    void Confirm(MessageGameType ability);

private:
    void AwaitReveal();
    void MakeAMove();
};

} // namespace Dravelin
