// A game state as large as it may be, decoded and checked, against bare Base64 and a bare JSON parse of it.

#include "tests/protocol/InteractionSamples.h"

#include <benchmark/benchmark.h>

using namespace Dravelin;
using namespace Dravelin::NewScenariosClient;

namespace {

/// Offers and journal entries in turn, until no more fit.
const QString& LargestState() {
    static const QString largest = [] {
        InteractionProjection state = SampleState();
        state.Journal = InteractionJournalPage{.AudienceKey = "all"};
        QString encoded;
        for (int id = 1;; ++id) {
            if (id % 2 || state.Journal->Entries.size() == 64)
                state.Private->Domain.Offers += SampleOffer(QString::number(id), OfferMode(id / 2 % 4));
            else
                state.Journal->Entries +=
                    InteractionJournalEntry{.Id = id,
                                            .Header = "رأی‌گیری",
                                            .Body = QString("بازیکن 3 به بازیکن 7 رأی داد. ").repeated(3)};
            try {
                encoded = Encoded(state);
            } catch (const JsonError&) {
                return encoded;
            }
        }
    }();
    return largest;
}

void DecodeState(benchmark::State& state) {
    for (auto _ : state)
        benchmark::DoNotOptimize(InteractionCodec::DecodeProjection(LargestState()));
    state.counters["bytes"] = double(LargestState().size()) * 3 / 4;
}

void BareParse(benchmark::State& state) {
    for (auto _ : state) {
        const QByteArray json = QByteArray::fromBase64(LargestState().toLatin1());
        benchmark::DoNotOptimize(nlohmann::json::parse(json.begin(), json.end()));
    }
}

BENCHMARK(DecodeState)->Unit(benchmark::kMicrosecond);
BENCHMARK(BareParse)->Unit(benchmark::kMicrosecond);

} // namespace
