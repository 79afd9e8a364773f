#pragma once

#include "core/Record.h"
#include "protocol/rooms/RoomDetails.h"

namespace Dravelin {

/// The room joined last, kept so that an interrupted game can be taken up again.
struct LastGameinfo {
    QString passwordRoom;
    RoomDetails roomDetail;

    RECORD(passwordRoom, roomDetail)
};

/// In which room, and on which day of its game, the player last took a challenge.
struct LastChalenge {
    QString guidRoom;
    int lastChalengeDay = 0;

    RECORD(guidRoom, lastChalengeDay)
};

} // namespace Dravelin
