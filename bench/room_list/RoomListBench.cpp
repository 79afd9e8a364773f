// Drawing a list of 1,000 rooms may cost at most twice what 20 cost, sorting aside.

#include "rooms/list/RoomList.h"
#include "shell/UIManager.h"
#include "tests/support/TestStage.h"

#include <benchmark/benchmark.h>

namespace Dravelin {
namespace {

QList<RoomDefenation> SampleRooms(int count, int firstId) {
    QList<RoomDefenation> rooms;
    for (int id = firstId; id < firstId + count; ++id) {
        rooms.append({.id = id,
                      .IsPublic = id % 3 != 0,
                      .MaxUser = 12,
                      .userCount = id % 12,
                      .CreatorUsername = "host",
                      .SenarioIndex = id % 8,
                      .CreatorDisplayname = QString("میزبان %1").arg(id),
                      .roomIdentity = QUuid::createUuid(),
                      .score = id * 37 % 500,
                      .displayName = QString("اتاق %1").arg(id)});
    }
    return rooms;
}

RoomList& ShowPage(TestStage& stage) {
    stage.Load(R"(
        import Dravelin.Net
        import Dravelin.Rooms
        import Dravelin.Settings
        import Dravelin.Shell
        Item { anchors.fill: parent; GameState {} UIManager {} NetworkManager {} RoomListPage {} })");
    show(UIManager::instance->panelRooms);
    stage.Advance(1);
    return *stage.Find<RoomList>();
}

/// Draws two lists in turn, each up to the end of its frame. The other list is empty, or has other rooms in every row.
void Draw(benchmark::State& state, bool fromEmpty) {
    TestStage stage;
    RoomList& list = ShowPage(stage);
    const int count = int(state.range(0));
    const QList<RoomDefenation> rooms[] = {SampleRooms(count, 1000), SampleRooms(fromEmpty ? 0 : count, 2001)};
    const QList<int> orders[] = {list.Arrange(rooms[0]), list.Arrange(rooms[1])};
    for (auto _ : state) {
        for (const int turn : {0, 1}) {
            list.Draw(rooms[turn], orders[turn]);
            stage.Frames();
        }
    }
}

void FilterAndSort(benchmark::State& state) {
    TestStage stage;
    const RoomList& list = ShowPage(stage);
    const QList<RoomDefenation> rooms = SampleRooms(int(state.range(0)), 1000);
    for (auto _ : state)
        benchmark::DoNotOptimize(list.Arrange(rooms));
}

BENCHMARK_CAPTURE(Draw, first, true)->Arg(20)->Arg(1'000);
BENCHMARK_CAPTURE(Draw, refresh, false)->Arg(20)->Arg(1'000);
BENCHMARK(FilterAndSort)->Arg(20)->Arg(1'000);

} // namespace
} // namespace Dravelin
