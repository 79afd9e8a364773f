#include "tests/support/TestStage.h"

#include <benchmark/benchmark.h>

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    const auto application = Dravelin::HeadlessApplication(argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
