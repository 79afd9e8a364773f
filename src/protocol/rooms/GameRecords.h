#pragma once

#include "core/Record.h"
#include "protocol/messages/MessageType.h"

#include <QList>

namespace Dravelin {

/// One restriction of an offered ability.
struct ActionLimit {
    enum class LimitType : int {
        /// `limit` is the most uses that may wait for confirmation.
        LimitByCount,
        /// `limit` names the ability that excludes this one.
        LimitByOtherAction,
        /// `limit` is a seat that may not be targeted, or -1.
        LimitByRoleID,
    };

    LimitType limitType = LimitType::LimitByCount;
    QString limit;

    RECORD(limitType, limit)
};

/// An ability that the server offers to the local player.
struct ActionList {
    MessageGameType action = MessageGameType::Unknown;
    QList<ActionLimit> limits;

    RECORD(action, limits)
};

/// What a seat played and won.
struct Award {
    int roomIdNumber = 0;
    int RoleID = 0;
    int countGem = 0;
    int countKey = 0;
    int countCup = 0;
    /// Whether a role of neither side took the side of the deraz.
    bool FanDeraz = false;

    /// The weight of a night action.
    static int AwardFactor(MessageGameType action);

    RECORD(roomIdNumber, RoleID, countGem, countKey, countCup, FanDeraz)
};

/// One deed of a seat.
struct WorkDetail {
    WorkDetail() = default;
    WorkDetail(MessageGameType action, int target, bool succeed = true)
        : action(action), targetId(target), Succeed(succeed) {}

    MessageGameType action = MessageGameType::FireDeraz;
    int targetId = 0;
    bool Succeed = false;

    RECORD(action, targetId, Succeed)
};

} // namespace Dravelin
