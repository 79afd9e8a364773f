// A scrolled frame of a clan's records may cost with 10,000 of them at most 1.2 times what it costs with 100.

#include "bench/Frames.h"
#include "clans/records/ClanRecordsPanel.h"
#include "localserver/clans/ClanHall.h"
#include "tests/support/walk/RoomsClient.h"

#include <benchmark/benchmark.h>

namespace Dravelin::Clans {
namespace {

class OpenRecords : public RoomsClient {
public:
    explicit OpenRecords(int count) {
        LaunchToMainPage();
        QQuickItem* view = instantiate("Clans/window/ClanWindow", stage->SafeArea());
        auto* window = componentOf<ClanFeaturesController>(view);
        auto* panel = componentInChildren<ClanRecordsPanel>(view);
        window->OpenClan(Local::ClanHall::ReadyClanId);
        Expect("the clan", [&] { return window->canOpenRecords; });
        panel->OpenRecords(ClanRecordsPanel::Events);
        Expect("the records", [&] { return !panel->Pages()->IsLoading(); });
        QList<ClanRecordView> records;
        for (int id = count; id > 0; --id) {
            const Json event{{"EventType", "MemberTransfer"},
                             {"ActorUserId", 1},
                             {"ActorDisplayName", "نگهبان شب"},
                             {"TargetUserId", 1 + id % 60},
                             {"Amount", 10 * id},
                             {"AchievementTitle", "شب‌نشینان"},
                             {"CreatedAtUtc", "2026-03-01T10:00:00Z"}};
            records.append(ClanRecordView::Of({.Data = event, .Id = id, .UserId = 0, .Key = QString::number(id)},
                                              ClanSection::Events));
        }
        panel->Rows()->Set(records);
        Frames(2);
    }

private:
    void TestBody() override {}
};

void ScrolledRecords(benchmark::State& state) {
    OpenRecords client(int(state.range(0)));
    MeasureScrolledFrames(state, client, client.Reach("recordLines"), 12'000);
}

BENCHMARK(ScrolledRecords)->Arg(100)->Arg(10'000);

} // namespace
} // namespace Dravelin::Clans
