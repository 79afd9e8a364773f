#pragma once

#include "core/Record.h"
#include "protocol/rooms/RoomDetails.h"

namespace Dravelin {

/// The room joined last, kept so that an interrupted game can be taken up again.
struct LastGameinfo {
    QString passwordRoom;
    RoomDetails roomDetail;
    /// Whose seat it is: the account that signed in to the room.
    QString username;

    RECORD(passwordRoom, roomDetail, username)
};

/// In which room, and on which day of its game, the player last took a challenge.
struct LastChalenge {
    QString guidRoom;
    int lastChalengeDay = 0;

    RECORD(guidRoom, lastChalengeDay)
};

} // namespace Dravelin
