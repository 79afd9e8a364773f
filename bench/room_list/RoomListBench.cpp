// Drawing a list of 1,000 rooms may cost at most twice what 20 cost, sorting aside. Redrawing 1,000 rooms in any order
// that a player can choose may cost at most twice the order of a lobby without a directory.

#include "management/RoomSortModel.h"
#include "net/NetworkManager.h"
#include "rooms/list/RoomList.h"
#include "shell/UIManager.h"
#include "tests/support/TestStage.h"

#include <benchmark/benchmark.h>

namespace Dravelin {
namespace {

using RoomManagementClient::RoomLocalPreferences;
using RoomManagementClient::RoomSortMode;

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
        Item { anchors.fill: parent; GameState {} UIManager {} GameAudio {} NetworkManager {} RoomListPage {} })");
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

/// A lobby whose directory names every room.
struct Directory : RoomManagementNeighbour {
    std::optional<QList<int>> Sorted(const QList<RoomDefenation>& rooms) const override {
        const RoomLocalPreferences& preferences = RoomLocalPreferences::Local();
        return RoomManagementClient::RoomSortModel{preferences.Sort(account), account, 3, preferences.Recent(account),
                                                   11}
            .Sort(rooms, entries);
    }

    QString account = "host17";
    RoomManagementClient::RoomDirectory entries;
};

/// Redraws in the chosen order and in the older one take turns, so that a busy machine slows both alike.
void Redraw(benchmark::State& state, RoomSortMode mode) {
    TestStage stage;
    RoomList& list = ShowPage(stage);
    QList<RoomDefenation> rooms = SampleRooms(1'000, 1000);
    const auto directory = std::make_shared<Directory>();
    for (RoomDefenation& room : rooms) {
        room.CreatorUsername = QString("host%1").arg(room.id % 200);
        directory->entries[room.roomIdentity] = {
            .RoomId = room.roomIdentity, .RoomNameId = room.id, .IsClan = room.id % 5 == 0, .ClanId = room.id % 7};
    }
    RoomLocalPreferences& preferences = RoomLocalPreferences::Local();
    preferences.SetSort(directory->account, mode);
    for (int name = 1000; name < 1050; ++name)
        preferences.Visit(directory->account, name);

    auto& neighbour = NetworkManager::instance->neighbours.management;
    const auto older = neighbour;
    const auto redraw = [&](const std::shared_ptr<RoomManagementNeighbour>& management) {
        neighbour = management;
        const std::clock_t start = std::clock();
        for (int turn = 0; turn < 20; ++turn) {
            // Somebody has come or gone.
            rooms[turn].userCount = (rooms[turn].userCount + 1) % 12;
            list.Draw(rooms, list.Arrange(rooms));
            stage.Frames();
        }
        return double(std::clock() - start);
    };
    double before = 0;
    double now = 0;
    for (auto _ : state) {
        before += redraw(older);
        now += redraw(directory);
    }
    neighbour = older;
    state.counters["ratio"] = now / before;
}

BENCHMARK_CAPTURE(Redraw, own_and_clan, RoomSortMode::OwnAndClan);
BENCHMARK_CAPTURE(Redraw, recent, RoomSortMode::Recent);
BENCHMARK_CAPTURE(Redraw, popular, RoomSortMode::Popular);
BENCHMARK_CAPTURE(Redraw, score, RoomSortMode::Score);
BENCHMARK_CAPTURE(Redraw, random, RoomSortMode::Random);
BENCHMARK_CAPTURE(Draw, first, true)->Arg(20)->Arg(1'000);
BENCHMARK_CAPTURE(Draw, refresh, false)->Arg(20)->Arg(1'000);
BENCHMARK(FilterAndSort)->Arg(20)->Arg(1'000);

} // namespace
} // namespace Dravelin
