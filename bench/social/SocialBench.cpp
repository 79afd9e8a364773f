// A scrolled frame with 10,000 friends may cost at most 1.2 times one with 100.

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
            Panel().LoadMore();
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

/// Scrolls to and fro over the last 80 rows.
void ScrolledFrame(benchmark::State& state) {
    OpenFriends client(int(state.range(0)));
    QQuickItem* view = client.FindShown("socialList");
    constexpr int stretch = 12'000;
    const double start = valueOf(view, "contentHeight").toReal() - view->height() - stretch;
    int travelled = 0;
    for (auto _ : state) {
        travelled = (travelled + 70) % (2 * stretch);
        setValue(view, "contentY", start + std::abs(travelled - stretch));
        client.Frames();
    }
}

BENCHMARK(ScrolledFrame)->Arg(100)->Arg(10'000);

} // namespace
} // namespace Dravelin
