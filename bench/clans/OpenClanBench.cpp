// Against a server that answers each request after 200 ms, a clan's summary, counts and first members show within 1.5
// times one such request.

#include "clans/window/ClanFeaturesController.h"
#include "localserver/clans/ClanHall.h"
#include "tests/support/walk/RoomsClient.h"

#include <benchmark/benchmark.h>

namespace Dravelin::Clans {
namespace {

constexpr int Latency = 200;

class SlowService : public RoomsClient {
public:
    SlowService() {
        LaunchToMainPage();
        QQuickItem* scene = instantiate("Clans/window/ClanWindow", stage->SafeArea());
        window = componentOf<ClanFeaturesController>(scene);
    }

    /// Answers each request when its time has come, until the condition holds.
    void AnswerUntil(const std::function<bool()>& condition) {
        std::vector<std::unique_ptr<QTimer>> answers;
        Https().SetFault("cl", Local::Fault::Late());
        const bool isDone = WaitFor([&] {
            while (int(answers.size()) < Https().LateAnswerCount()) {
                answers.push_back(std::make_unique<QTimer>());
                answers.back()->setTimerType(Qt::PreciseTimer);
                answers.back()->setSingleShot(true);
                answers.back()->start(Latency);
            }
            // All that wait go together, so none may go before the last has waited long enough.
            if (!answers.empty() && !answers.back()->isActive()) {
                Https().ReleaseLateAnswers();
                answers.clear();
            }
            return condition();
        });
        Https().ClearFaults();
        Https().ReleaseLateAnswers();
        if (!isDone)
            throw std::runtime_error("The clan does not come.");
    }

    QPointer<ClanFeaturesController> window;

private:
    void TestBody() override {}
};

void OneRequest(benchmark::State& state) {
    SlowService service;
    const auto account = ClanContext::ReadCurrent();
    for (auto round : state) {
        const auto stats = Share(account->Client.Stats(Local::ClanHall::ReadyClanId));
        service.AnswerUntil([&] { return stats.IsDone(); });
    }
}

void OpenClan(benchmark::State& state) {
    SlowService service;
    for (auto round : state) {
        bool isShown = false;
        const auto watch = QObject::connect(service.window, &ClanFeaturesController::clanRead,
                                            [&](const Clan& clan) { isShown = !clan.ClansMembers.isEmpty(); });
        service.window->OpenClan(Local::ClanHall::ReadyClanId);
        service.AnswerUntil([&] { return isShown && service.window->gem != "…"; });
        QObject::disconnect(watch);
    }
}

BENCHMARK(OneRequest)->Iterations(10)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(OpenClan)->Iterations(10)->UseRealTime()->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Dravelin::Clans
