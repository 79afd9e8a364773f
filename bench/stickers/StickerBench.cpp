// The whole client at a table of 16. With the whole board drawn, a frame with four stickers over it may cost at
// most 1.3 times one without.

#include "bench/Frames.h"
#include "table/cards/GameItem.h"
#include "tests/support/walk/GameClient.h"

#include <QQuickWindow>
#include <benchmark/benchmark.h>

namespace Dravelin {
namespace {

class Client : public GameClient {
public:
    Client() {
        LaunchToMainPage();
        driver.SitDown({.simulated = Seats::PlayerCount - 1});
        driver.StartGame();
        PickRole();
        driver.PushCommands({"nmd`2", "stt`1"});
    }

private:
    void TestBody() override {}
};

/// Frames with and without stickers take turns in stretches, so that a busy machine slows both alike.
void Frames(benchmark::State& state) {
    // A sticker lasts four seconds.
    constexpr int framesAStretch = 200;
    Client client;
    client.Look("bench-stickers-none");
    const auto stretch = [&] { return DrawnFrameMilliseconds(client, framesAStretch) / double(state.max_iterations); };

    double without = 0;
    double with = 0;
    for (auto _ : state) {
        client.Advance(4.5);
        without += stretch();
        for (int seat = 0; seat < 4; ++seat)
            Client::Card(seat).ShowRoomSticker(1 + seat, QString("sticker/%1/%2").arg(1 + seat).arg(seat));
        client.Look("bench-stickers");
        with += stretch();
    }
    state.counters = {{"without_ms", without}, {"with_ms", with}, {"ratio", with / without}};
}

BENCHMARK(Frames)->Iterations(6)->Unit(benchmark::kSecond);

} // namespace
} // namespace Dravelin
