// A scrolled frame with 10,000 scenarios costs at most 1.2 times one with 100. Scrolling through large pictures of the
// web costs the main thread (the CPU column) at most 1.5 times what it costs with all of them in memory.

#include "bench/Frames.h"
#include "core/Setting.h"
#include "guide/list/GuideController.h"
#include "guide/pictures/GuideImages.h"
#include "tests/support/assets/SampleArt.h"
#include "tests/support/walk/ClientWalk.h"

#include <benchmark/benchmark.h>

#include <QThread>
#include <semaphore>

namespace Dravelin {
namespace {

using namespace Guide;

class LongGuide : public ClientWalk {
public:
    explicit LongGuide(int scenarios) {
        LaunchToMainPage();
        Tap("guide");
        auto& list = *Find<GuideController>();
        Expect("the first page", [&] { return !list.Pages()->IsLoading() && list.Scenarios()->rowCount() > 0; });

        auto& rows = dynamic_cast<RecordRows<GuideScenario, &GuideScenario::Id>&>(*list.Scenarios());
        const QList<GuideScenario> known = rows.Records();
        QList<GuideScenario> all;
        for (int id = 0; id < scenarios; ++id) {
            all.append(known[id % known.size()]);
            all.last().Id = id;
            all.last().Image = {.Preset = id % 8};
        }
        rows.Set(all);
        Frames(2);
    }

private:
    void TestBody() override {}
};

void ScrolledFrame(benchmark::State& state) {
    LongGuide guide(int(state.range(0)));
    MeasureScrolledFrames(state, guide, guide.FindShown("scenarios"), 20'000);
}
BENCHMARK(ScrolledFrame)->Arg(100)->Arg(10'000);

/// Serves one large picture under many addresses, on a thread of its own.
class PictureServer : public QThread {
public:
    PictureServer() {
        start();
        m_isReady.acquire();
    }
    ~PictureServer() override {
        quit();
        wait();
    }
    Json ApiSettings() const {
        const Json host{
            {"baseUrl", m_address}, {"certificateMode", 1}, {"pinnedPublicKeyHashes", {m_certificate.Pin()}}};
        return {{"endpoints", Json::array({{{"id", 0}, {"hosts", Json::array({host})}}})}};
    }
    QString Address(int picture) const { return m_address + "picture/" + QString::number(picture); }

    std::atomic<int> requests = 0;

private:
    void run() override {
        const QByteArray picture = PngOf(SamplePortrait(1, GuideImages::MaxSide));
        Local::HttpServer server(m_certificate);
        server.Route("GET", "picture/{number}", [&](const Local::Request&) {
            ++requests;
            return Local::Response::Bytes(picture, "image/png");
        });
        m_address = server.BaseUrl();
        m_isReady.release();
        exec();
    }

    const Local::Certificate m_certificate = Local::Certificate::Make();
    QString m_address;
    std::binary_semaphore m_isReady{0};
};

void ScrollThroughPictures(benchmark::State& state, bool areHeld) {
    constexpr int pictures = 120;
    PictureServer server;
    TestStage stage;
    ReadInto(server.ApiSettings(), Setting<ApiOptions>());
    QQuickItem* grid = stage.Load(R"(
        import Dravelin.Guide
        GridView {
            id: grid
            anchors.fill: parent
            cellWidth: 492; cellHeight: 540
            reuseItems: true
            delegate: GuidePicture { required property var modelData; record: modelData; width: 460; height: 340 }
            Item { parent: grid; GuideImages {} }
        })");
    const auto settle = [&] {
        for (; BackgroundWork::Any(); MainThread::RunPosted())
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
    };

    QVariantList records;
    std::vector<Completion<GuideImageLease>> leases;
    for (int number = 0; number < pictures; ++number) {
        // Two neighbours share each address.
        const QString address = server.Address(number / 2);
        records.append(QVariantMap{{"scenarioId", number}, {"imageUrl", address}});
        if (areHeld)
            leases.push_back(Share(GuideImages::instance->Acquire({.Url = address}, number, false, {})));
    }
    settle();
    setValue(grid, "model", records);
    stage.Frames();

    const double end = valueOf(grid, "contentHeight").toReal() - grid->height();
    for (auto _ : state) {
        for (int y = 0; y < end; y += 60) {
            setValue(grid, "contentY", y);
            stage.Frames();
            stage.stage->Window()->grabWindow();
            settle();
        }
    }
    state.counters["requests"] = server.requests.load();
}
BENCHMARK_CAPTURE(ScrollThroughPictures, held, true)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK_CAPTURE(ScrollThroughPictures, fetched, false)->Unit(benchmark::kMillisecond)->Iterations(1);

} // namespace
} // namespace Dravelin
