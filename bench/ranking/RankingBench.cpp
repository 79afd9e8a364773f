// A scrolled frame of a leaderboard with 10,000 rows may cost at most 1.2 times one with 100.

#include "bench/Frames.h"
#include "results/ranking/LeaderboardPanel.h"
#include "tests/support/walk/RoomsClient.h"

#include <benchmark/benchmark.h>

namespace Dravelin {
namespace {

class OpenBoard : public RoomsClient {
public:
    explicit OpenBoard(int rows) {
        LaunchToMainPage();
        Tap("leaderboard");
        auto& panel = *Find<Ranking::LeaderboardPanel>();
        Expect("the first page", [&] { return !panel.Pages()->IsLoading() && panel.count > 0; });
        QList<Ranking::LeaderboardRow> all;
        for (int rank = 4; rank < 4 + rows; ++rank) {
            const Ranking::BoardEntry entry{.Rank = rank,
                                            .Score = 1'000'000 - rank,
                                            .Games = rank,
                                            .EntityId = rank,
                                            .Avatar = rank % 60,
                                            .Name = "نام"};
            all.append(Ranking::LeaderboardRow::Of(entry, {}));
        }
        panel.Rows()->Set(all);
        Frames(2);
    }

private:
    void TestBody() override {}
};

void ScrolledFrame(benchmark::State& state) {
    OpenBoard board(int(state.range(0)));
    MeasureScrolledFrames(state, board, board.Reach("rankingList"), 10'000);
}

BENCHMARK(ScrolledFrame)->Arg(100)->Arg(10'000);

} // namespace
} // namespace Dravelin
