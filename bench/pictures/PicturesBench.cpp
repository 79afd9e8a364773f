// Scrolling through 1,000 delivered pictures costs the main thread (the CPU column) at most 1.3 times what the same
// list costs with its pictures in memory. Only those in sight hold a lease, and none is left afterwards. The runs
// that draw nothing show what delivery itself costs.

#include "media/AssetSource.h"
#include "tests/support/assets/HostedPortraits.h"

#include <benchmark/benchmark.h>

namespace Dravelin {
namespace {

constexpr int Pictures = 1'000;
constexpr int PixelsAFrame = 60;

/// `picture` is the QML of one cell, which knows its `index` and, as `modelData`, its picture in memory.
void ScrollThrough(benchmark::State& state, const char* picture) {
    HostedPortraits host(Pictures);
    QQuickItem* list = host.Load(QString(R"(
        import Dravelin.Services
        import Dravelin.Media
        GridView {
            id: grid
            anchors.fill: parent
            cellWidth: 270; cellHeight: 270
            reuseItems: true
            delegate: %1 width: 240; height: 240 }
            Item { parent: grid; ServiceHub {} }
        })")
                                     .arg(picture));
    AssetDeliveryService& service = *FindAssets();
    host.Finish(service.EnsureReadyAsync());

    QVariantList inMemory;
    for (int index = 0; index < Pictures; ++index)
        inMemory.append(SamplePortrait(index, HostedPortraits::Side));
    setValue(list, "model", inMemory);
    host.Frames();

    const double end = valueOf(list, "contentHeight").toReal() - list->height();
    int mostLeases = 0;
    for (auto _ : state) {
        for (int y = 0; y < end; y += PixelsAFrame) {
            setValue(list, "contentY", y);
            host.Frames();
            if (state.range(0))
                host.stage->Window()->grabWindow();
            mostLeases = std::max(mostLeases, service.LeaseCount());
            // Real frames leave the loads time to end; without this many would be dropped before they cost anything.
            for (; BackgroundWork::Any(); MainThread::RunPosted())
                std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
    }

    const auto pictures = valueOf(list, "contentItem").value<QQuickItem*>()->childItems();
    state.counters["shown at the end"] =
        std::ranges::count_if(pictures, [](const QQuickItem* item) { return item->property("hasImage").toBool(); });
    setValue(list, "model", 0);
    host.Frames(10);
    state.counters["most leases"] = mostLeases;
    state.counters["leases left"] = service.LeaseCount();
}

BENCHMARK_CAPTURE(ScrollThrough, in_memory, "Picture { image: modelData;")
    ->ArgName("drawn")
    ->DenseRange(0, 1)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(1);
BENCHMARK_CAPTURE(ScrollThrough, delivered, "DeliveredPicture { key: 'avatar/' + index;")
    ->ArgName("drawn")
    ->DenseRange(0, 1)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(1);

} // namespace
} // namespace Dravelin
