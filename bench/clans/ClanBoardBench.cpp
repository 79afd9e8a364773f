// With 2,000 messages on the board, a drawn frame in which a live message arrives may cost at most 1.5 times one
// with 50.

#include "bench/Frames.h"
#include "clans/board/PanelConversationBinder.h"

namespace Dravelin::Clans {
namespace {

ClanMessage Sample(int id) {
    return {.Id = id,
            .ClanID = 1,
            .UserID = id % 7,
            .MessageDate = QDateTime::fromSecsSinceEpoch(1'700'000'000 + 600 * id),
            .Message = QString("امشب ساعت نه میز کلن برپاست. ").repeated(1 + id % 4),
            .DisplayName = QString("عضو %1").arg(id % 7),
            .Avatar = "12"};
}

void DrawLiveMessage(benchmark::State& state) {
    TestStage stage;
    stage.Load(R"(
        import Dravelin.Clans
        import Dravelin.Settings
        Item { anchors.fill: parent; GameState {} ClanBoardPage { visible: true } })");
    auto& board = *stage.Find<PanelConversationBinder>();
    const int count = int(state.range(0));
    QList<ClanMessage> messages;
    for (int id = count; id > 0; --id)
        messages.append(Sample(id));

    board.drawConversation(messages);
    stage.Picture("bench-clan-board");
    for (auto _ : state) {
        constexpr int frames = 30;
        int id = count;
        board.drawConversation(messages);
        stage.Advance(1);
        state.SetIterationTime(
            DrawnFrameMilliseconds(stage, frames, [&] { board.RefreshListView(Sample(++id), true); }) / 1000);
    }
}

BENCHMARK(DrawLiveMessage)->Arg(50)->Arg(2000)->Iterations(3)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Dravelin::Clans
