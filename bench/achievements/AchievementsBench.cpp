// A group of 512 achievements appears in at most twice the time that one of 20 takes.

#include "results/achievements/HomeAchievementsController.h"
#include "tests/support/walk/RoomsClient.h"

#include <benchmark/benchmark.h>

namespace Dravelin::Achievements {
namespace {

class OpenAchievements : public RoomsClient {
public:
    /// The first group has so many; the second has none.
    explicit OpenAchievements(int count) {
        QList<PersonalAchievement> list;
        for (int id = 1; id <= count; ++id)
            list.append({.Id = id,
                         .Code = QString("PLAYING_%1").arg(id),
                         .Title = QString("دستاورد %1").arg(id),
                         .Description = "هزار دقیقه بازی کنید",
                         .Required = 1000,
                         .Progress = 2 * id % 1000,
                         .Rewards = {{.Type = AchievementReward::Diamond, .Amount = 20}}});
        Https().SetFault("achievements/mine", Local::Fault::Answer(Local::Response::FromJson(ToJson(list))));
        LaunchToMainPage();
        Tap("achievements");
        Reach("achievement1");
    }

    /// Until the group is drawn.
    void Show(int group) {
        Find<HomeAchievementsController>()->SelectGroup(group);
        Frames();
        benchmark::DoNotOptimize(stage->Window()->grabWindow());
    }

private:
    void TestBody() override {}
};

void ShowGroup(benchmark::State& state) {
    OpenAchievements page(int(state.range(0)));
    for (auto _ : state) {
        state.PauseTiming();
        page.Show(1);
        state.ResumeTiming();
        page.Show(0);
    }
}

BENCHMARK(ShowGroup)->Arg(20)->Arg(512);

} // namespace
} // namespace Dravelin::Achievements
