#include "assets/RetainedAssetSet.h"
#include "tests/support/SceneTest.h"
#include "tests/support/assets/ErrorText.h"
#include "tests/support/assets/ScriptedAssets.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;

class AssetService : public SceneTest {
protected:
    AssetService() {
        for (int id = 0; id < 8; ++id)
            art->Add(Avatar(id), QColor(id, 0, 0));
        art->Add("home-video/0", VideoClip{"clip"});
        Start(ScriptedAssets::Options());
    }

    static QString Avatar(int id) { return "avatar/" + QString::number(id); }
    void Start(const AssetDeliveryOptions& options) {
        service = std::make_unique<AssetDeliveryService>(options, art);
        Await(service->EnsureReadyAsync());
    }
    AssetLease<Sprite> Get(int id) { return Await(service->AcquireAsync<Sprite>(Avatar(id))); }
    auto Ask(int id, CancellationToken token = {}) { return Share(service->AcquireAsync<Sprite>(Avatar(id), token)); }

    std::shared_ptr<ScriptedAssets> art = std::make_shared<ScriptedAssets>();
    std::unique_ptr<AssetDeliveryService> service;
};

TEST_F(AssetService, FiftyAskersShareOneLoadWhichOutlivesTheFirstGivingUp) {
    art->Hold();
    CancellationSource first;
    const auto impatient = Ask(1, first.Token());
    std::vector<Completion<AssetLease<Sprite>>> others;
    for (int asker = 0; asker < 49; ++asker)
        others.push_back(Ask(1));
    first.Cancel();
    Frames(2);
    art->Release();
    Frames(3);

    EXPECT_THROW(impatient.Result(), OperationCancelled);
    EXPECT_EQ(service->LeaseCount(), 49);
    for (const auto& other : others)
        EXPECT_EQ(other.Result().Asset().pixelColor(0, 0), QColor(1, 0, 0));
    EXPECT_THAT(art->loads, ElementsAre("avatar/1"));
    EXPECT_EQ(service->LeaseCount(), 0);
}

TEST_F(AssetService, LoadsAreLimitedAndOneThatNobodyWantsAnyMoreNeverBegins) {
    art->Hold();
    CancellationSource scrolledPast;
    for (int id = 0; id < 6; ++id)
        Ask(id, id == 4 ? scrolledPast.Token() : CancellationToken());
    EXPECT_EQ(art->loads.size(), 4);

    scrolledPast.Cancel();
    Frames(2);
    art->Release();
    Frames(3);
    EXPECT_THAT(art->loads, ElementsAre("avatar/0", "avatar/1", "avatar/2", "avatar/3", "avatar/5"));
}

TEST_F(AssetService, TheIdleCacheDropsTheLongestUnusedButNeverALeasedAsset) {
    auto options = ScriptedAssets::Options();
    options.IdleCacheBytes = 2 * MemoryOf(Get(0).Asset());
    Start(options);
    const auto held = Get(7);
    for (const int id : {0, 1, 0, 2})
        Get(id);

    art->loads.clear();
    for (const int id : {7, 0, 2, 1})
        Get(id);
    EXPECT_THAT(art->loads, ElementsAre("avatar/1"));
}

TEST_F(AssetService, MemoryPressureKeepsNothingIdleForThirtySeconds) {
    Get(0);
    service->TrimIdleCache(true);
    Advance(29, 1);
    Get(1);
    EXPECT_EQ(service->IdleCount(), 0);
    Advance(2, 1);
    Get(1);
    EXPECT_EQ(service->IdleCount(), 1);
}

TEST_F(AssetService, FailuresNameTheKeyAndAreNotRemembered) {
    EXPECT_EQ(ErrorText([&] { Get(99); }), "Unknown asset key: avatar/99");
    EXPECT_EQ(ErrorText(*this, service->AcquireAsync<Sprite>("home-video/0")),
              "Loaded asset does not match requested type: home-video/0");

    art->failing = {"avatar/1"};
    EXPECT_THROW(Get(1), AssetDeliveryException);
    art->failing.clear();
    EXPECT_TRUE(Get(1));

    AssetDeliveryService disabled({}, art);
    EXPECT_EQ(ErrorText(*this, disabled.EnsureReadyAsync()), "Asset delivery is disabled.");
}

TEST_F(AssetService, DestroyingItEndsWaitersAndLeases) {
    auto lease = Get(0);
    art->Hold();
    const auto waiting = Ask(1);
    auto preparing = std::make_unique<AssetDeliveryService>(ScriptedAssets::Options(), art);
    const auto ready = Share(preparing->EnsureReadyAsync());

    service.reset();
    preparing.reset();
    art->Release();
    Frames(3);
    EXPECT_THROW(waiting.Result(), OperationCancelled);
    EXPECT_THROW(ready.Result(), OperationCancelled);
    EXPECT_THROW(lease.Asset(), std::logic_error);
}

TEST_F(AssetService, TheRetentionPlanIsCheckedFixedAndKeptThroughTrimming) {
    const auto prepare = [&](QStringList keys) { return ErrorText(*this, service->PrepareRetainedAssetsAsync(keys)); };
    EXPECT_EQ(prepare({}), "A retention plan is required.");
    EXPECT_EQ(prepare({"avatar/1", "avatar/1"}), "Retention keys must be nonempty and unique.");
    EXPECT_EQ(prepare({" "}), "Retention keys must be nonempty and unique.");
    EXPECT_EQ(prepare({"home-video/0"}), "Only Sprite artwork belongs in the entry retention plan: home-video/0");

    art->failing = {"avatar/2"};
    EXPECT_EQ(prepare({"avatar/2", "avatar/1"}), "The download failed.");
    EXPECT_FALSE(service->RetainedAssetsReady());
    art->failing.clear();
    EXPECT_EQ(prepare({"avatar/1", "avatar/2"}), "");
    EXPECT_TRUE(service->RetainedAssetsReady());
    EXPECT_EQ(prepare({"avatar/1"}), "Restart the application before changing its retained artwork plan.");

    service->TrimIdleCache(true);
    Get(1);
    EXPECT_THAT(art->loads, ElementsAre("avatar/1", "avatar/2", "avatar/2"));
}

TEST_F(AssetService, ARetainedSetLoadsOneAtATimeAndMayGoInMidLoad) {
    auto set = std::make_unique<RetainedAssetSet<Sprite>>(service.get(), QStringList{"avatar/3", "avatar/1"});
    EXPECT_EQ(ErrorText([&] { set->GetAssets(); }), "Retained assets are not ready.");
    Await(set->PrepareAsync());
    EXPECT_EQ(set->GetAssets().first().pixelColor(0, 0), QColor(3, 0, 0));

    set = std::make_unique<RetainedAssetSet<Sprite>>(service.get(), QStringList{"avatar/4", "avatar/5"});
    art->Hold();
    const auto prepared = Share(set->PrepareAsync());
    set.reset();
    art->Release();
    Frames(4);
    EXPECT_THROW(prepared.Result(), OperationCancelled);
    EXPECT_THAT(art->loads, ElementsAre("avatar/3", "avatar/1", "avatar/4"));
    EXPECT_EQ(service->LeaseCount(), 0);
}

TEST(AssetOptions, OnlyHttpsOrExpresslyAllowedLoopbackHttpIsAccepted) {
    struct Case {
        const char* url;
        bool allowLocalHttp, localEditorOnly, valid;
    };
    for (const Case& each : std::initializer_list<Case>{{"https://cdn.example/c.json", false, false, true},
                                                        {"http://127.0.0.1:1/c.json", true, true, true},
                                                        {"http://127.0.0.1:1/c.json", false, true, false},
                                                        {"http://localhost/c.json", true, false, false},
                                                        {"http://localhost.example/c.json", true, true, false},
                                                        {"file:///etc/c.json", true, true, false},
                                                        {"", true, true, false}}) {
        const AssetDeliveryOptions options{.Enabled = true,
                                           .CatalogUrl = each.url,
                                           .AllowLocalHttp = each.allowLocalHttp,
                                           .LocalEditorOnly = each.localEditorOnly};
        const QString error =
            ErrorText([&] { AssetDeliveryOptions::ResolveForPlatform(options, AssetPlatform::Android); });
        EXPECT_EQ(error.isEmpty(), each.valid) << each.url;
    }
}

} // namespace
} // namespace Dravelin
