// With 200 viewers a frame at a full table may cost at most 1.3 times what it costs with none.

#include "tests/support/lobby/LobbyTest.h"

#include <QQuickWindow>
#include <benchmark/benchmark.h>

namespace Dravelin {
namespace {

class FullTable : public LobbyTest {
public:
    explicit FullTable(int viewers) {
        DeliverArt();
        room.SitDown({.simulated = Seats::PlayerCount - 1});
        QList<RoomUser> members = Network().users;
        for (int viewer = 0; viewer < viewers; ++viewer)
            members << Member(Seats::FirstViewer + viewer);
        ListMembers(members);
        room.Push(QString("vwc^%1^%1").arg(viewers));
        Look("bench-table");
    }

private:
    void TestBody() override {}
};

/// A player and, if there are any, a viewer react in every frame.
void Frame(benchmark::State& state, bool drawn) {
    const int viewers = int(state.range(0));
    FullTable table(viewers);
    int frame = 0;
    for (auto _ : state) {
        emit table.Network().roomEvents->liked(++frame % Seats::PlayerCount);
        if (viewers > 0)
            emit table.Network().roomEvents->liked(Seats::FirstViewer + frame % viewers);
        table.Frames();
        if (drawn)
            benchmark::DoNotOptimize(table.stage->Window()->grabWindow());
    }
}

BENCHMARK_CAPTURE(Frame, logic, false)->Arg(0)->Arg(200)->Iterations(2000);
BENCHMARK_CAPTURE(Frame, drawn, true)->Arg(0)->Arg(200)->Iterations(200);

} // namespace
} // namespace Dravelin
