// What the home video costs in processor time, on all threads, for each second of the wall clock: without a video,
// with one that is playing, and with one whose page is hidden. The last must cost what the first does.

#include "core/Files.h"
#include "media/video/HomeVideoPlaybackController.h"
#include "media/video/MediaVideoPlayer.h"
#include "tests/support/TestStage.h"

#include <QEventLoop>
#include <QGuiApplication>
#include <benchmark/benchmark.h>

namespace Dravelin {
namespace {

enum class Video { None, Shown, Hidden };

void RunForASecond(Stage& stage) {
    const Ticker frames([&](double seconds) { stage.Frame(seconds); });
    QEventLoop loop;
    QTimer::singleShot(1000, Qt::PreciseTimer, &loop, &QEventLoop::quit);
    loop.exec();
}

void HomePage(benchmark::State& state, Video video) {
    TestStage host;
    if (video != Video::None)
        MediaVideoPlayer::UseSystemDecoder();
    host.Load(R"(import Dravelin.Media
        Item {
            Item { id: page; anchors.fill: parent; HomeVideoScreen { id: clips; anchors.fill: parent } }
            HomeVideo { home: page; screen: clips }
        })");
    auto& controller = *host.Find<HomeVideoPlaybackController>();
    controller.SetResourceSource([](AssetDeliveryService*, CancellationToken) -> Task<QList<VideoClip>> {
        const QString clips = ArtFolder() + "/delivered/home-video";
        co_return QList<VideoClip>{{clips + "/0.mp4"}, {clips + "/1.mp4"}};
    });
    Forget(controller.PrepareAsync(nullptr, {}));
    if (video != Video::None && !host.WaitFor([&] { return controller.firstFrameReady; }))
        return state.SkipWithError("The video did not start.");
    RunForASecond(*host.stage);
    setShown(controller.home, video != Video::Hidden);
    RunForASecond(*host.stage);

    int frames = 0;
    const QObject listener;
    QObject::connect(controller.player, &IVideoPlayer::frameReady, &listener, [&] { ++frames; });
    for (auto _ : state)
        RunForASecond(*host.stage);
    state.counters["video frames"] = benchmark::Counter(frames, benchmark::Counter::kAvgIterations);
}

void ForFiveSeconds(benchmark::internal::Benchmark* run) {
    run->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->Iterations(5);
}

BENCHMARK_CAPTURE(HomePage, no_video, Video::None)->Apply(ForFiveSeconds);
BENCHMARK_CAPTURE(HomePage, shown, Video::Shown)->Apply(ForFiveSeconds);
BENCHMARK_CAPTURE(HomePage, hidden, Video::Hidden)->Apply(ForFiveSeconds);

} // namespace
} // namespace Dravelin
