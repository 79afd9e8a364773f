// A reply in a conversation of 200 rows costs at most twice what it costs with 20. Four pictures of the largest allowed
// size that arrive, and one of them saved, cost the main thread (the CPU column) at most a quarter of decoding and
// encoding them bare.

#include "api/ApiOptions.h"
#include "assistant/AssistantSettings.h"
#include "chat/assistant/UlmarChatView.h"
#include "core/Setting.h"
#include "localserver/LocalServers.h"
#include "tests/assistant/ScriptedService.h"
#include "tests/support/TestStage.h"
#include "tests/support/assets/SampleArt.h"
#include "ui/floating/FloatingChatWindow.h"

#include <QElapsedTimer>
#include <QThread>
#include <benchmark/benchmark.h>

#include <future>

namespace Dravelin::Assistant {
namespace {

constexpr int Pictures = 4;
constexpr int PictureSide = 2048;

/// The assistant's window, talking to a scripted service.
class OpenWindow : public TestStage {
public:
    OpenWindow() {
        Setting<AssistantSettings>() = {.addresses = {service.Address()}, .allowInsecureLoopback = true};
        QQuickItem* root = Load("import Dravelin.Chat\nItem { anchors.fill: parent; DravelinUlmarWindow {} }");
        Find<FloatingChatWindow>()->Configure(root, "ulmar", 0.88, 0.78);
        view = Find<UlmarChatView>();
        view->Connect("player", "token");
        Expect(service.Meet());
        service.Welcome();
        service.Say(Answer("identified", service.Hear()));
        Expect(WaitFor([&] { return Rows().size() == 1; }));
    }

    QList<UlmarChatMessageItem*> Rows() const { return componentsInChildren<UlmarChatMessageItem>(view->conversation); }
    /// Short, so that the service does not seem silent while the loop runs faster than a display.
    void Frame() { Advance(1e-4); }
    void Draw() { benchmark::DoNotOptimize(stage->Window()->grabWindow()); }
    static void Expect(bool reached) {
        if (!reached)
            throw std::runtime_error("The window does not answer.");
    }

    Service service{*this};
    UlmarChatView* view = nullptr;
};

WireMessage Reply() {
    WireMessage reply = Answer("reply");
    reply.requestId = "request";
    reply.text =
        "میز کافه نادری هنوز دو جای خالی دارد و بازی تا چند دقیقهٔ دیگر شروع می‌شود.";
    return reply;
}

/// From the frame that finds the reply until that frame is drawn.
void AddReply(benchmark::State& state) {
    OpenWindow window;
    window.view->maxVisibleMessages = int(state.range(0));
    const auto last = [&] { return window.view->conversation->childItems().last(); };
    const auto add = [&] {
        const QQuickItem* before = last();
        QElapsedTimer timer;
        window.service.Say(Reply());
        do {
            QCoreApplication::processEvents();
            timer.start();
            window.Frame();
        } while (last() == before);
        if (state.range(1))
            window.Draw();
        return double(timer.nsecsElapsed()) / 1e9;
    };
    for (int row = 0; row < state.range(0); ++row)
        add();
    for (auto _ : state)
        state.SetIterationTime(add());
    state.counters["rows"] = double(window.Rows().size());
}

/// Serves the pictures on a thread of its own, so that it takes nothing from the main thread.
class PictureServer : public QThread {
public:
    explicit PictureServer(QByteArray png) : m_png(std::move(png)) {
        start();
        Setting<ApiOptions>() = m_options.get_future().get();
    }
    ~PictureServer() override {
        quit();
        wait();
    }

    QString url;

private:
    void run() override {
        Local::LocalServers servers;
        servers.Https().Route("GET", "picture",
                              [this](const Local::Request&) { return Local::Response::Bytes(m_png); });
        url = servers.Https().BaseUrl() + "picture";
        m_options.set_value(FromJson<ApiOptions>(servers.clientSettings["api"]));
        exec();
    }

    const QByteArray m_png;
    std::promise<ApiOptions> m_options;
};

void BarePictures(benchmark::State& state) {
    const QByteArray png = PngOf(SamplePortrait(1, PictureSide));
    for (auto _ : state) {
        QImage picture;
        for (int each = 0; each < Pictures; ++each)
            picture = QImage::fromData(png, "PNG");
        benchmark::DoNotOptimize(PngOf(picture));
    }
}

void PicturesInTheWindow(benchmark::State& state) {
    OpenWindow window;
    window.phone->pictureOutcome = PictureOutcome::Saved;
    const PictureServer server(PngOf(SamplePortrait(1, PictureSide)));
    // Draws whenever something has changed, as the client does.
    const auto drawUntil = [&](const QList<UlmarChatMessageItem*>& rows, const QString& status) {
        const auto count = [&] {
            return std::ranges::count(rows, status, [](const auto* row) { return row->imageStatus; });
        };
        for (qsizetype before = -1; before < rows.size(); std::this_thread::sleep_for(std::chrono::milliseconds(5))) {
            MainThread::RunArrivals();
            window.Frame();
            if (std::exchange(before, count()) != count())
                window.Draw();
        }
    };
    for (auto _ : state) {
        QList<UlmarChatMessageItem*> rows;
        for (int each = 0; each < Pictures; ++each) {
            auto* element = instantiate(window.view->messageTemplate, window.view->conversation);
            rows += componentOf<UlmarChatMessageItem>(element);
            rows.last()->Bind("Ulmar", {});
            rows.last()->BindImage(server.url, "picture.png");
        }
        drawUntil(rows, "تصویر آماده است.");
        rows.last()->SaveImage();
        drawUntil({rows.last()}, "تصویر ذخیره شد.");
        for (UlmarChatMessageItem* row : rows)
            destroy(row->element());
    }
}

BENCHMARK(AddReply)
    ->ArgNames({"rows", "drawn"})
    ->ArgsProduct({{20, 200}, {0, 1}})
    ->UseManualTime()
    ->Iterations(300)
    ->Unit(benchmark::kMicrosecond);
BENCHMARK(BarePictures)->Unit(benchmark::kMillisecond);
BENCHMARK(PicturesInTheWindow)->Unit(benchmark::kMillisecond)->Iterations(5);

} // namespace
} // namespace Dravelin::Assistant
