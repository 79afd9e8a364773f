#pragma once

#include "core/Record.h"
#include "protocol/messages/MessageType.h"

#include <QStringList>

#include <span>

namespace Dravelin {

class GamePlayManager;

/// A command that the board cannot carry out. It costs that command alone.
struct GameCommandError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// The parameters of one in-game command. Reading one that is missing or has another form throws.
class GameCommand {
public:
    explicit GameCommand(QStringList parameters) : m_parameters(std::move(parameters)) {}

    int Count() const { return int(m_parameters.size()); }
    /// This command without its first parameter.
    GameCommand Rest() const { return GameCommand(m_parameters.mid(1)); }

    const QString& Text(int index) const;
    int Integer(int index) const;
    /// One that the command can do without.
    int Integer(int index, int otherwise) const;
    bool Flag(int index) const;
    /// A number of players.
    int Headcount(int index) const;
    int Seat(int index) const;

    /// A JSON parameter; "null" gives an empty value.
    template <class T>
    T Record(int index) const {
        return FromJson<T>(ParseJson(Text(index).toUtf8(), JsonOptions::Lenient()));
    }

private:
    QStringList m_parameters;
};

/// What the board does for one kind of command.
struct GameCommandHandler {
    MessageGameType type;
    void (*handle)(GamePlayManager& board, const GameCommand& command);
    /// What the player is asked for. While the room keeps the player from giving it, the command does nothing.
    MessageGameType answer = MessageGameType::Unknown;
};
using GameCommandHandlers = std::span<const GameCommandHandler>;

/// Phases, the floor, the narrator, the snapshot and the end of the game.
GameCommandHandlers DayCycleCommands();
/// What shows on a seat's card: reactions, challenges, votes, roles, death and revival.
GameCommandHandlers SeatCommands();
/// The tokens in the trays, and their limits.
GameCommandHandlers OfferCommands();
/// The questions and notices that open a panel.
GameCommandHandlers PromptCommands();

} // namespace Dravelin
