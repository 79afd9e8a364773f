// A scrolled frame of a player's items may cost with 10,000 of them at most 1.2 times what it costs with 100.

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

/// Scrolls to and fro over the last rows, so that collections of any length show as many new rows a frame.
void ScrolledFrame(benchmark::State& state) {
    OpenCollection collection(int(state.range(0)));
    constexpr int stretch = 8'000;
    QQuickItem* view = collection.Reach("collectionGrid");
    const double end = valueOf(view, "originY").toReal() + valueOf(view, "contentHeight").toReal() - view->height();
    int travelled = 0;
    for (auto _ : state) {
        travelled = (travelled + 70) % (2 * stretch);
        setValue(view, "contentY", end - std::abs(travelled - stretch));
        collection.Frames();
    }
}

BENCHMARK(ScrolledFrame)->Arg(100)->Arg(10'000);

} // namespace
} // namespace Dravelin
