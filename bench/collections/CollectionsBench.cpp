// A scrolled frame of a player's items may cost with 10,000 of them at most 1.2 times what it costs with 100.

#include "bench/Frames.h"
#include "social/profile/collections/ProfileCollectionsPanel.h"
#include "tests/support/walk/RoomsClient.h"

#include <benchmark/benchmark.h>

namespace Dravelin {
namespace {

class OpenCollection : public RoomsClient {
public:
    explicit OpenCollection(int items) {
        using namespace ProfileCollections;
        LaunchToMainPage();
        auto* body = valueOf(instantiate("Ui/containers/TitledPage", stage->DesignArea()), "body").value<QQuickItem*>();
        QQuickItem* view = instantiate("Social/profile/collections/ProfileCollections", body);
        view->setSize(body->size());
        QList<ProfileCollectionCard> cards;
        for (int id = items; id > 0; --id)
            cards.append(
                ProfileCollectionCard::Of({.Id = id, .ItemId = id % 60}, ProfileCollectionKind::Ownership, true));
        componentOf<ProfileCollectionsPanel>(view)->Cards()->Set(cards);
        Frames(2);
    }

private:
    void TestBody() override {}
};

void ScrolledFrame(benchmark::State& state) {
    OpenCollection collection(int(state.range(0)));
    MeasureScrolledFrames(state, collection, collection.Reach("collectionGrid"), 8'000);
}

BENCHMARK(ScrolledFrame)->Arg(100)->Arg(10'000);

} // namespace
} // namespace Dravelin
