// How loading an account's items, and looking one up, grow with their number.

#include "account/CustomizationService.h"
#include "account/CustomizationSessionCoordinator.h"
#include "tests/support/TestStage.h"

#include <benchmark/benchmark.h>

#include <random>

using namespace Dravelin;

namespace {

constexpr int UserId = 1;
constexpr int Groups = 6;

/// Answers at once with pages that were written beforehand, so that only the client's work is measured.
class PreparedPages : public ICustomizationItemsTransport {
public:
    explicit PreparedPages(int itemCount) {
        for (int id = itemCount; id > 0;) {
            Json items = Json::array();
            for (; id > 0 && items.size() < CustomizationService::PageSize; --id)
                items.push_back({{"id", id},
                                 {"groupId", id % Groups},
                                 {"itemId", id},
                                 {"isActive", id <= Groups},
                                 {"updatedAt", "2026-01-01T00:00:00Z"}});
            m_pages += WriteRecord(
                Json{{"targetUserId", UserId}, {"items", items}, {"hasMore", id > 0}, {"nextLastId", id + 1}});
        }
    }

    Task<ApiResult<QString>> GetAsync(QString, QString, CancellationToken) override {
        co_return ApiResult<QString>::Ok(m_pages[m_served++ % m_pages.size()]);
    }
    Task<ApiResult<QString>> PostAsync(QString, Json, QString, CancellationToken) override { co_return {}; }

private:
    QStringList m_pages;
    qsizetype m_served = 0;
};

MemoryOwnershipView LoadAll(CustomizationSessionCoordinator& coordinator) {
    const SessionPtr session = coordinator.BeginSession("bench", UserId, "token");
    Forget(coordinator.EnsureReadyAsync(session));
    return coordinator.Read(session).Value();
}

void Load(benchmark::State& state) {
    CustomizationSessionCoordinator coordinator(std::make_shared<PreparedPages>(state.range(0)));
    for (auto _ : state) {
        if (LoadAll(coordinator).Count() != state.range(0))
            state.SkipWithError("Items are missing.");
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(Load)->RangeMultiplier(10)->Range(1'000, 100'000)->Unit(benchmark::kMillisecond);

/// Asks in turn for so many items, taken at random from all that are owned.
void LookUp(benchmark::State& state) {
    CustomizationSessionCoordinator coordinator(std::make_shared<PreparedPages>(state.range(0)));
    const MemoryOwnershipView view = LoadAll(coordinator);
    std::vector<int> asked(state.range(1));
    std::ranges::generate(asked, [&, random = std::mt19937()]() mutable { return int(1 + random() % view.Count()); });
    while (state.KeepRunningBatch(std::ssize(asked))) {
        for (const int id : asked)
            benchmark::DoNotOptimize(view.OwnershipOf(id % Groups, id));
    }
}
BENCHMARK(LookUp)->ArgNames({"owned", "asked"})->ArgsProduct({{100, 100'000}, {100, 100'000}});

} // namespace
