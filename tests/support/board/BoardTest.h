#pragma once

#include "game/board/GamePlayManager.h"
#include "tests/support/lobby/LobbyTest.h"

namespace Dravelin {

/// A client at the table of a local room, in a game whose every command comes from the test.
class BoardTest : public LobbyTest {
public:
    struct Game {
        int players = 10;
        int scenario = GameMode::Takavar;
        /// A player's seat, or 16 for a moderator.
        int ownSeat = 2;
        int role = 0;
        /// Players' seats that stay free.
        QList<int> freeSeats;
    };

    explicit BoardTest(const QString& furtherPages = {}) : LobbyTest("GamePage {}\n" + furtherPages) {}

    /// Starts a game, and leaves the client at the role reveal.
    void Start(const Game& game);
    /// The same, past the reveal.
    void Play(const Game& game);
    void Play() { Play({}); }

    void Receive(const QStringList& commands) { room.PushCommands(commands); }
    void Offer(const QList<ActionList>& abilities);
    /// The in-game commands that the client has sent since the last call.
    QStringList Sent() { return room.TakeCommands(); }

    static GamePlayManager& Board() { return *GamePlayManager::instance; }
    static bool IsAtHome(int seat);
    static bool IsOnSpeakingSpot(int seat);

    /// Which faces, names and numbers of the table's seats lie behind the panel, such as "name 3".
    static QStringList SeatsBehind(const QQuickItem* panel);

    /// The disc of the ability's token; none when no tray has one.
    QQuickItem* Token(MessageGameType ability) const;
    /// Drags the token onto the seat's card, and lets it come to rest.
    void Drop(MessageGameType ability, int seat);
    void Confirm(MessageGameType ability);
};

} // namespace Dravelin
