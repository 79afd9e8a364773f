// A scrolled frame with 10,000 friends may cost at most 1.2 times one with 100.

#include "bench/Frames.h"
#include "localserver/social/SocialService.h"
#include "social/friends/SocialPanel.h"
#include "tests/support/walk/RoomsClient.h"

#include <benchmark/benchmark.h>

namespace Dravelin {
namespace {

class OpenFriends : public RoomsClient {
public:
    explicit OpenFriends(int count) {
        auto& service = servers->Get<Local::SocialService>();
        for (int friendId = 1; friendId <= count; ++friendId)
            service.Befriend(friendId, ServerAccount().profile.ID);
        LaunchToMainPage();
        Tap("friends");
        Wait();
        Panel().SelectTab(1);
        Wait();
        while (Panel().Users()->rowCount() < count) {
            Panel().Pages()->LoadMore();
            Wait();
        }
    }

private:
    void TestBody() override {}
    Social::SocialPanel& Panel() { return *Find<Social::SocialPanel>(); }
    void Wait() {
        if (!WaitFor([this] { return !Panel().busy; }))
            throw std::runtime_error("The list does not come.");
    }
};

void ScrolledFrame(benchmark::State& state) {
    OpenFriends client(int(state.range(0)));
    MeasureScrolledFrames(state, client, client.FindShown("socialList"), 12'000);
}

BENCHMARK(ScrolledFrame)->Arg(100)->Arg(10'000);

} // namespace
} // namespace Dravelin
