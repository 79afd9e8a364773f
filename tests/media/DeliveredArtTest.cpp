/*
 * Tries the asset delivery service and its preview screen on real published art, served by the
 * local asset host. One test loads the whole catalogue through a service of its own; the others
 * drive the screen by its buttons and read its status text. Lease counts show whether closed or
 * replaced cards let go of their pictures.
 */
#include "assets/DevelopmentSettings.h"
#include "assets/EngineAssetDeliveryBackend.h"
#include "core/Concurrently.h"
#include "core/Setting.h"
#include "media/preview/AssetDeliveryPreviewController.h"
#include "tests/support/local/LocalServersTest.h"

namespace Dravelin {
namespace {

/// With the art that the build made, from the local asset host.
class DeliveredArt : public LocalServersTest {
public:
    void ShowPreview() { Load("import Dravelin.Media\nAssetDeliveryPreview {}"); }
    // Keeps the application running until the text appears, whereas `Shows` alone looks only once.
    bool Tells(const QString& status) {
        return RunUntil([&] { return Shows(status); });
    }
};

TEST_F(DeliveredArt, EverythingPublishedCanBeLoaded) {
    AssetDeliveryService service(Setting<AssetDeliveryOptions>(), std::make_shared<EngineAssetDeliveryBackend>());
    Await(service.EnsureReadyAsync());
    std::vector<Task<>> loads;
    // The entry is taken by value because the coroutine outlives the loop step that starts it. The
    // lambda itself must stay alive until all loads are done, since its captures are not copied
    // into them.
    const auto load = [&](AssetCatalogEntry entry) -> Task<> {
        if (entry.AssetType == AssetKind::Sprite)
            co_await service.AcquireAsync<Sprite>(entry.Key);
        else if (entry.AssetType == AssetKind::EmojiAnimation)
            co_await service.AcquireAsync<EmojiAnimation>(entry.Key);
        else
            co_await service.AcquireAsync<VideoClip>(entry.Key);
    };
    for (const AssetCatalogEntry& entry : service.Registry()->Entries())
        loads.push_back(load(entry));
    // Without a lower bound, an empty catalogue would pass as fully loadable.
    EXPECT_GT(loads.size(), 300);
    EXPECT_NO_THROW(Await(WhenAll(std::move(loads))));
}

TEST_F(DeliveredArt, ThePreviewScreenBindsReleasesAndRebindsItsCards) {
    ShowPreview();
    ASSERT_TRUE(Tells("Ready. Preview only"));
    Picture("asset-preview");
    const AssetDeliveryService& service = *Find<AssetDeliveryPreviewController>()->Service();
    EXPECT_EQ(service.LeaseCount(), 6);

    Click("Close or reopen the cards");
    EXPECT_TRUE(Shows("Cards closed."));
    EXPECT_EQ(service.LeaseCount(), 0);

    Click("Rebind the first card");
    ASSERT_TRUE(Tells("Rapid rebind finished; the first card shows avatar/0."));
    EXPECT_EQ(Find<DeliveredSpriteView>()->CurrentKey(), "avatar/0");
    // Six leases again, as before closing: the bindings that the rapid rebind replaced have left
    // none behind.
    EXPECT_EQ(service.LeaseCount(), 6);
}

TEST_F(DeliveredArt, ThePreviewScreenIsForDevelopersOnly) {
    // Has to be set before the screen loads. The refusal comes before any request reaches the
    // server.
    Setting<DevelopmentSettings>().editor = false;
    ShowPreview();
    EXPECT_TRUE(Tells("Preview failed (logic_error)."));
    EXPECT_TRUE(Https().Requests().isEmpty());
}

} // namespace
} // namespace Dravelin
