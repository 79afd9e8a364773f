// In an ordinary game a frame in which competitions are followed costs at most 1.1 times one without them. With 16
// candidates a frame in which a judge drags a slider and the countdown runs costs at most 1.3 times drawing the same
// panel standing still.

#include "bench/Frames.h"
#include "competitions/lobby/PublicLobbyBridge.h"
#include "tests/competitions/judging/JudgingClient.h"
#include "tests/support/walk/GameClient.h"

namespace Dravelin::Competitions {
namespace {

constexpr int FramesAStretch = 120;

/// Both kinds of frames take turns in stretches, so that a busy machine slows both alike.
void Compare(benchmark::State& state, const std::function<double()>& plain, const std::function<double()>& loaded) {
    double without = 0;
    double with = 0;
    for (auto _ : state) {
        without += plain();
        with += loaded();
    }
    const double count = double(state.max_iterations);
    state.counters = {{"without_ms", without / count}, {"with_ms", with / count}, {"ratio", with / without}};
}

class Table : public GameClient {
public:
    Table() {
        LaunchToMainPage();
        driver.SitDown({.simulated = Seats::PlayerCount - 1});
        driver.StartGame();
        PickRole();
        driver.PushCommands({"nmd`2", "stt`1"});
        Advance(5);
    }

private:
    void TestBody() override {}
};

void Board(benchmark::State& state) {
    Table table;
    const auto stretch = [&](bool hasCompetitions) {
        for (Component* follower : QList<Component*>{PublicCompetitionBridge::Active, PublicLobbyBridge::Active})
            follower->SetEnabled(hasCompetitions);
        return DrawnFrameMilliseconds(table, FramesAStretch);
    };
    Compare(state, [&] { return stretch(false); }, [&] { return stretch(true); });
}
BENCHMARK(Board)->Iterations(8);

class Judge : public JudgingClient {
public:
    Judge() {
        BeginRound(SampleTies(Seats::PlayerCount));
        ReachSheet();
    }

private:
    void TestBody() override {}
};

void Panel(benchmark::State& state) {
    Judge judge;
    const QRectF track = boundsOf(judge.FindShown("rate2"));
    judge.Look("bench-judging");
    const auto still = [&] { return DrawnFrameMilliseconds(judge, FramesAStretch / 4); };
    const auto lively = [&] {
        judge.Press(track.center());
        int frame = 0;
        const double milliseconds = DrawnFrameMilliseconds(judge, FramesAStretch / 4, [&] {
            judge.MoveTo({track.left() + ++frame * 37 % int(track.width()), track.center().y()}, 1);
        });
        judge.Release();
        return milliseconds;
    };
    Compare(state, still, lively);
    if (judge.sheet.ratings.empty())
        state.SkipWithError("The slider has not moved.");
}
BENCHMARK(Panel)->Iterations(20);

} // namespace
} // namespace Dravelin::Competitions
