// Opening the sheet of a running game whose journal holds 5,000 entries may cost at most 1.5 times what it costs with
// the 60 that it shows at once.

#include "interaction/details/InteractionDetailsView.h"
#include "tests/interaction/InteractionTest.h"

#include <QQuickWindow>
#include <benchmark/benchmark.h>

namespace Dravelin::NewScenariosClient {
namespace {

class Client : public InteractionTest {
public:
    explicit Client(int entries) : InteractionTest("Interaction/details/GameDetails") {
        view = componentInChildren<InteractionDetailsView>(scene);
        view->Initialize(controller);
        for (int first = entries; first > 0; first -= PageSize) {
            state.JournalPageOnly = first != entries;
            state.Journal = InteractionJournalPage{.AudienceKey = "all"};
            for (int id = first; id > std::max(0, first - PageSize); --id)
                state.Journal->Entries += InteractionJournalEntry{.Id = id,
                                                                  .Day = id / 20,
                                                                  .Phase = "Day",
                                                                  .Category = "action",
                                                                  .Header = "رأی‌گیری",
                                                                  .Body = "بازیکن 3 به بازیکن 7 رأی داد."};
            Send();
        }
    }

    double OpeningMilliseconds() {
        const std::clock_t start = std::clock();
        view->Open();
        Frames();
        benchmark::DoNotOptimize(stage->Window()->grabWindow());
        const double milliseconds = 1000.0 * double(std::clock() - start) / CLOCKS_PER_SEC;
        view->Close();
        Frames();
        return milliseconds;
    }

private:
    static constexpr int PageSize = 60;

    void TestBody() override {}

    InteractionDetailsView* view = nullptr;
};

/// One client at a time can be open.
double MeanOpening(int entries) {
    constexpr int openings = 40;
    Client client(entries);
    client.OpeningMilliseconds();
    double sum = 0;
    for (int opening = 0; opening < openings; ++opening)
        sum += client.OpeningMilliseconds();
    return sum / openings;
}

void OpenDetails(benchmark::State& state) {
    double few = 0;
    double many = 0;
    for (auto _ : state) {
        few += MeanOpening(60);
        many += MeanOpening(5000);
    }
    const double runs = double(state.iterations());
    state.counters = {{"60_ms", few / runs}, {"5000_ms", many / runs}, {"ratio", many / few}};
}

BENCHMARK(OpenDetails)->Unit(benchmark::kMillisecond)->Iterations(3);

} // namespace
} // namespace Dravelin::NewScenariosClient
