// A second start downloads no file. A cached picture takes at most 1.25 times as long as reading, hashing and decoding
// its file bare, and so do 50 askers of one key together, since they share one load.

#include "assets/catalog/AssetCatalog.h"
#include "core/Concurrently.h"
#include "core/Files.h"
#include "localserver/assets/AssetHost.h"
#include "tests/support/assets/HostedPortraits.h"

#include <benchmark/benchmark.h>

namespace Dravelin {
namespace {

void SecondStart(benchmark::State& state) {
    HostedPortraits host(400);
    host.Start();
    host.servers.Https().KeepRequests();
    for (auto _ : state)
        host.Start();
    state.counters["downloads"] = host.servers.Https().Requests(Local::AssetHost::FilesPath).size();
}

void ReadBare(const QString& artFolder) {
    const QByteArray content = *ReadFile(artFolder + "/avatar/0.png");
    benchmark::DoNotOptimize(Sha256Of(content));
    benchmark::DoNotOptimize(QImage::fromData(content, "png"));
}

void BarePicture(benchmark::State& state) {
    HostedPortraits host(1);
    for (auto _ : state)
        ReadBare(host.art.Folder());
}

/// What leaving the main thread costs on this machine, whoever does it.
void BarePictureInBackground(benchmark::State& state) {
    HostedPortraits host(1);
    const auto read = [&]() -> Task<> { co_await RunInBackground([&] { ReadBare(host.art.Folder()); }); };
    for (auto _ : state)
        host.Finish(read());
}

void CachedPicture(benchmark::State& state) {
    HostedPortraits host(1);
    const auto service = host.Start();
    const int askers = int(state.range(0));
    const auto ask = [&](qsizetype) -> Task<> { co_await service->AcquireAsync<Sprite>("avatar/0"); };
    for (auto _ : state) {
        host.Finish(Concurrently(askers, askers, ask));
        service->TrimIdleCache(false);
    }
}

BENCHMARK(SecondStart)->UseRealTime()->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK(BarePicture)->UseRealTime()->MeasureProcessCPUTime()->Unit(benchmark::kMicrosecond);
BENCHMARK(BarePictureInBackground)->UseRealTime()->MeasureProcessCPUTime()->Unit(benchmark::kMicrosecond);
BENCHMARK(CachedPicture)->Arg(1)->Arg(50)->UseRealTime()->MeasureProcessCPUTime()->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Dravelin
