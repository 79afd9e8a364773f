// A page of the shop appears with 10,000 owned items in at most 1.5 times what it takes with 32: the catalogue's own
// page, and the player's last one.

#include "shop/CustomizationShopController.h"
#include "tests/support/walk/RoomsClient.h"

#include <benchmark/benchmark.h>

namespace Dravelin {
namespace {

class OpenShop : public RoomsClient {
public:
    /// The account owns so many emoji, whose numbers have no pictures beyond the first.
    explicit OpenShop(int owned) {
        for (int item = 0; item < owned; ++item)
            ServerAccount().Grant(CustomizationGroup::Emoji, item);
        LaunchToMainPage();
        Tap("shop");
        Turn([this] { Page().SelectCategory(CustomizationGroup::Emoji); });
    }

    Shop::CustomizationShopController& Page() { return *Find<Shop::CustomizationShopController>(); }
    /// Until the page's cards are drawn.
    void Turn(const std::function<void()>& change) {
        change();
        do {
            Frames();
            QCoreApplication::processEvents();
        } while (Page().loading || Page().Cards()->rowCount() == 0);
        benchmark::DoNotOptimize(stage->Window()->grabWindow());
    }

private:
    void TestBody() override {}
};

void ShowPage(benchmark::State& state, bool own) {
    OpenShop shop(int(state.range(0)));
    for (auto _ : state) {
        shop.Turn([&] { shop.Page().ShowOwned(own); });
        state.PauseTiming();
        shop.Turn([&] { shop.Page().ShowOwned(!own); });
        state.ResumeTiming();
    }
}

BENCHMARK_CAPTURE(ShowPage, catalogue, false)->Arg(32)->Arg(10'000);
BENCHMARK_CAPTURE(ShowPage, own, true)->Arg(32)->Arg(10'000);

} // namespace
} // namespace Dravelin
