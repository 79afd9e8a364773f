#include "game/board/GameCommand.h"

#include "protocol/messages/Fields.h"
#include "protocol/rooms/GameKinds.h"

namespace Dravelin {

const QString& GameCommand::Text(int index) const {
    if (index >= Count())
        throw GameCommandError("A parameter is missing.");
    return m_parameters[index];
}

int GameCommand::Integer(int index) const {
    if (const auto number = ParseInteger(Text(index)))
        return *number;
    throw GameCommandError("A parameter is not an integer.");
}

int GameCommand::Integer(int index, int otherwise) const {
    return ParseInteger(m_parameters.value(index)).value_or(otherwise);
}

bool GameCommand::Flag(int index) const {
    if (const auto flag = ParseFlag(Text(index)))
        return *flag;
    throw GameCommandError("A parameter is not a flag.");
}

int GameCommand::Headcount(int index) const {
    const int count = Integer(index);
    if (count < 0 || count > Seats::Count)
        throw GameCommandError("A parameter is not a number of players.");
    return count;
}

int GameCommand::Seat(int index) const {
    const int seat = Integer(index);
    if (!Seats::IsSeat(seat))
        throw GameCommandError("A parameter is not a seat.");
    return seat;
}

} // namespace Dravelin
