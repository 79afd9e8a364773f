#pragma once

#include "tests/support/TestStage.h"

#include <benchmark/benchmark.h>

#include <ctime>

namespace Dravelin {

/// Measures frames in which a list scrolls to and fro over its last `stretch`, so that lists of any length show as many
/// new rows a frame.
inline void MeasureScrolledFrames(benchmark::State& state, TestStage& stage, QQuickItem* view, int stretch) {
    const double end = valueOf(view, "originY").toReal() + valueOf(view, "contentHeight").toReal() - view->height();
    int travelled = 0;
    for (auto _ : state) {
        travelled = (travelled + 70) % (2 * stretch);
        setValue(view, "contentY", end - std::abs(travelled - stretch));
        stage.Frames();
    }
}

/// The mean CPU time of a frame in which all is drawn, and before which something may `happen`.
inline double DrawnFrameMilliseconds(TestStage& stage, int frames, const std::function<void()>& happen = [] {}) {
    const std::clock_t start = std::clock();
    for (int frame = 0; frame < frames; ++frame) {
        happen();
        stage.Frames();
        // Makes the software renderer draw all.
        stage.stage->Window()->contentItem()->setX(frame % 2);
        benchmark::DoNotOptimize(stage.stage->Window()->grabWindow());
    }
    return 1000.0 * double(std::clock() - start) / CLOCKS_PER_SEC / frames;
}

} // namespace Dravelin
