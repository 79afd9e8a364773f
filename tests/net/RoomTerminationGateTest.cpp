/*
 * Shows that a gate ignores a mark whose two ids differ or are both null, then races two valid
 * marks, one without an id, and expects a single winner.
 */
#include "net/RoomTerminationGate.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin {
namespace {

TEST(TerminationGate, ClosesOnceAndOnlyForItsOwnRoom) {
    const QUuid room = QUuid::createUuid();
    RoomManagementClient::RoomTerminationGate gate;
    EXPECT_FALSE(gate.TryMark(QUuid::createUuid(), room));
    EXPECT_FALSE(gate.TryMark(QUuid(), QUuid()));
    EXPECT_FALSE(gate.IsTerminal());

    // Leaving the inner block joins both threads, so the count is final when read.
    std::atomic<int> winners = 0;
    {
        const std::jthread one([&] { winners += gate.TryMark(std::nullopt, {}); });
        const std::jthread other([&] { winners += gate.TryMark(room, room); });
    }
    EXPECT_EQ(winners, 1);
    EXPECT_TRUE(gate.IsTerminal());
}

} // namespace
} // namespace Dravelin
