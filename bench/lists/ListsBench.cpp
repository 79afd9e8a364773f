// A scrolled frame with 100,000 rows may cost at most 1.2 times one with 1,000.

#include "bench/Frames.h"
#include "tests/support/kept/KeptLists.h"

#include <benchmark/benchmark.h>

namespace Dravelin {
namespace {

void ScrolledFrame(benchmark::State& state, void (*fill)(KeptLists&, int rows)) {
    TestStage stage;
    KeptLists lists(stage);
    fill(lists, int(state.range(0)));
    MeasureScrolledFrames(state, stage, lists.View(), 80'000);
}

void Chat(KeptLists& lists, int rows) {
    SampleLists::SetRows(lists.Chat(), SampleLists::Records(0, rows));
}

void Measured(KeptLists& lists, int rows) {
    lists.Dynamic(false, false)->LoadData(SampleLists::Records(0, rows, 120));
}

void Recycled(KeptLists& lists, int rows) {
    lists.Recycled(rows);
}

BENCHMARK_CAPTURE(ScrolledFrame, chat, Chat)->Arg(1'000)->Arg(100'000);
BENCHMARK_CAPTURE(ScrolledFrame, measured, Measured)->Arg(1'000)->Arg(100'000);
BENCHMARK_CAPTURE(ScrolledFrame, recycled, Recycled)->Arg(1'000)->Arg(100'000);

} // namespace
} // namespace Dravelin
