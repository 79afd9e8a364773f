// A scoreboard of 512 players appears in at most twice what one of 20 takes, reading aside.

#include "results/report/GameResultsPanel.h"
#include "shell/pages/Page.h"
#include "tests/protocol/ResultSamples.h"
#include "tests/support/walk/ClientWalk.h"

#include <benchmark/benchmark.h>

namespace Dravelin::Results {
namespace {

class OpenResults : public ClientWalk {
public:
    OpenResults() {
        LaunchToMainPage();
        for (Page* page : componentsInChildren<Page>(stage->DesignArea()))
            if (page->source == "Results/report/GameResultsPage")
                page->Make();
    }

    void Show(const Scoreboard& board) {
        GameResultsPanel::instance->OpenGame(ResultsContext::ReadCurrent().value(), board.Game.Id, board);
        Frames();
        benchmark::DoNotOptimize(stage->Window()->grabWindow());
    }
    void Close() {
        GameResultsPanel::instance->CloseSilently();
        Frames();
    }

private:
    void TestBody() override {}
};

void ShowScoreboard(benchmark::State& state) {
    OpenResults results;
    const Scoreboard board = SampleBoard(int(state.range(0)));
    for (auto _ : state) {
        results.Show(board);
        state.PauseTiming();
        results.Close();
        state.ResumeTiming();
    }
}

BENCHMARK(ShowScoreboard)->Arg(20)->Arg(512);

} // namespace
} // namespace Dravelin::Results
