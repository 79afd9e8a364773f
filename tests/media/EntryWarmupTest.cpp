/*
 * Covers the warmup that fetches public pictures and prepares player cards before the player
 * enters, the card reserve behind it and the download bar. Tests start `PrepareAsync` on the hub's
 * asset service and watch progress, readiness and the pool. The rule running through them is that
 * a missing, failing or late picture may delay the entry but not block it.
 */
#include "media/entry/PublicAssetEntryWarmup.h"
#include "tests/media/MediaTest.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;
using testing::FloatEq;

class EntryWarmup : public MediaTest {
public:
    EntryWarmup() { AddPictures({"a", "b"}); }

    QQmlComponent* CardTemplate() const { return stage->Template("Media/appearance/CardAvatar"); }
    // The keys are pasted into the scene as a list literal, so each needs its own quotes.
    PublicAssetEntryWarmup& ShowWarmup(const QString& keys = "'a', 'b'") {
        Show(QString(R"(PublicAssetEntryWarmup {
            hub: serviceHub; imageKeys: [%1]
            playerCardTemplate: 'Media/appearance/CardAvatar'; preparedPlayerCards: 5 })")
                 .arg(keys));
        return *Find<PublicAssetEntryWarmup>();
    }
};

TEST_F(EntryWarmup, ProgressFollowsThePicturesAndEndsWhenTheCardsAreReadyToo) {
    PublicAssetEntryWarmup& warmup = ShowWarmup();
    QList<float> reports;
    QObject listener;
    warmup.OnProgressChanged(&listener, [&](float progress) { reports.append(progress); });
    const auto prepared = Share(warmup.PrepareAsync(assets.get(), {}));
    Frames(3);
    // Pictures take progress from 0.1 to 0.95 in equal shares: with two of them each adds 0.425,
    // giving 0.525 and then 0.95. The last 0.05 waits for the cards.
    EXPECT_THAT(reports, ElementsAre(0, FloatEq(0.1f), FloatEq(0.525f), FloatEq(0.95f)));
    EXPECT_FALSE(warmup.IsReady());
    // Five cards are wanted, but after three frames at most three may exist, which keeps the work
    // spread over frames.
    EXPECT_LE(PreparedPlayerCardPool::instance->CreatedCount(), 3);

    ASSERT_TRUE(RunUntil([&] { return prepared.IsDone(); }));
    EXPECT_TRUE(warmup.IsReady());
    EXPECT_EQ(warmup.Progress(), 1);
}

TEST_F(EntryWarmup, APictureThatTheHostLacksHoldsNobodyUp) {
    for (const char* keys : {"'missing'", "'a', 'missing'"}) {
        PublicAssetEntryWarmup& warmup = ShowWarmup(keys);
        Await(warmup.PrepareAsync(assets.get(), {}));
        EXPECT_TRUE(warmup.IsReady()) << keys;
    }
    // The missing key is not even requested from the backend, and the second round is the only one
    // that loads "a".
    EXPECT_THAT(art->loads, ElementsAre("a"));
}

TEST_F(EntryWarmup, APictureThatCannotBeHadNowHoldsNobodyUp) {
    art->failing = {"a"};
    PublicAssetEntryWarmup& warmup = ShowWarmup();
    Await(warmup.PrepareAsync(assets.get(), {}));
    EXPECT_TRUE(warmup.IsReady());
}

TEST_F(EntryWarmup, ALatePictureHoldsNobodyUpForLongAndIsKeptWhenItComes) {
    PublicAssetEntryWarmup& warmup = ShowWarmup();
    art->Hold();
    const auto prepared = Share(warmup.PrepareAsync(assets.get(), {}));
    // The wait for pictures ends between 9 and 11 seconds. The download itself is not abandoned,
    // as the release below shows.
    Advance(9);
    EXPECT_FALSE(prepared.IsDone());
    Advance(2);
    EXPECT_TRUE(prepared.IsDone());
    EXPECT_TRUE(warmup.IsReady());

    art->Release();
    EXPECT_TRUE(RunUntil([&] { return assets->RetainedAssetsReady(); }));
}

TEST_F(EntryWarmup, AStrangeServiceOrPrecedingWarmupIsRefusedAndAWaiterMayLeave) {
    PublicAssetEntryWarmup& warmup = ShowWarmup();
    AssetDeliveryService other({}, art);
    EXPECT_EQ(ErrorText(*this, warmup.PrepareAsync(&other, {})),
              "Entry warmup requires the current public asset service.");
    // Neither the warmup itself, which would wait for its own end, nor an object that is no warmup
    // can come before it.
    for (QObject* previous : std::initializer_list<QObject*>{&warmup, &other}) {
        warmup.previousWarmup = previous;
        EXPECT_EQ(ErrorText(*this, warmup.PrepareAsync(assets.get(), {})), "Invalid preceding entry warmup.");
    }

    warmup.previousWarmup = nullptr;
    CancellationSource waiter;
    auto preparing = warmup.PrepareAsync(assets.get(), waiter.Token());
    // Cancelling ends this caller's wait only; the preparation goes on and still gets ready.
    waiter.Cancel();
    EXPECT_THROW(Await(std::move(preparing)), OperationCancelled);
    EXPECT_TRUE(RunUntil([&] { return warmup.IsReady(); }));
}

TEST_F(EntryWarmup, TheReserveHandsOutItsCardsAndReplacesThoseDestroyed) {
    Show("Item { objectName: 'seat' }");
    // 33 cards are more than the pool accepts. Later calls must repeat the first call's arguments:
    // the same ones return the same pool, another place throws.
    EXPECT_THROW(PreparedPlayerCardPool::GetOrCreate(CardTemplate(), 33, "here"), std::invalid_argument);
    PreparedPlayerCardPool& pool = *PreparedPlayerCardPool::GetOrCreate(CardTemplate(), 2, "here");
    EXPECT_EQ(PreparedPlayerCardPool::GetOrCreate(CardTemplate(), 2, "here"), &pool);
    EXPECT_THROW(PreparedPlayerCardPool::GetOrCreate(CardTemplate(), 2, "there"), std::logic_error);

    const auto take = [&] { return PreparedPlayerCardPool::InstantiateOrTake(CardTemplate(), Element("seat")); };
    // Nothing is prepared yet, so the card is made on the spot and does not count as taken.
    destroy(take());
    EXPECT_EQ(pool.TakenCount(), 0);
    Await(pool.PrepareAsync());
    // A reserve of two still serves a third request.
    for (int card = 0; card < 3; ++card)
        EXPECT_TRUE(isShown(take()));
    EXPECT_EQ(pool.CreatedCount(), 3);

    destroyChildren(Element("seat"));
    // Replacements are made over the following frames, so the reserve is not full again at once.
    Frames(4);
    EXPECT_EQ(pool.IssuedCount(), 0);
    EXPECT_EQ(pool.ReadyCount(), 2);
}

TEST_F(EntryWarmup, TheDownloadBarShowsOnlyWhileBytesAreComing) {
    // `Show` would wait until the service is ready, and the download would be over before the bar
    // could be seen.
    ShowUnready("ProgressLine { id: bar; objectName: 'bar' } EntryDownloadProgressView { downloadSlider: bar }");
    EXPECT_FALSE(isShown(Element("bar")));
    art->Hold();
    // The task is left running, because awaiting it here would never get past the hold.
    Forget(assets->EnsureReadyAsync());
    Frames();
    EXPECT_TRUE(isShown(Element("bar")));
    EXPECT_EQ(numberOf(Element("bar")), 0.25);
    art->Release();
    Frames(2);
    EXPECT_FALSE(isShown(Element("bar")));
}

} // namespace
} // namespace Dravelin
