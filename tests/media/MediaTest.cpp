/*
 * Sets up and takes down what the media tests share: a hub that is handed the scripted asset
 * service, pictures that can be told apart, and a signed-in account. Pictures are added first,
 * then `Show` loads the scene, and `SignIn` comes last because it needs the scene's hub.
 */
#include "tests/media/MediaTest.h"

#include "services/hub/ServiceHub.h"
#include "settings/GameState.h"
#include "tests/support/assets/SampleArt.h"

namespace Dravelin {

MediaTest::MediaTest() {
    ServiceHub::FindRetainedService = [this](const QString&) { return assets; };
    // The pause after a notice is shared by the whole process.
    Advance(3, 3);
}

MediaTest::~MediaTest() {
    ServiceHub::FindRetainedService = nullptr;
    stage->ShowScene(nullptr);
    // Loads still on hold must finish before the count. After that only retained assets may have
    // leases; any other is a leak by the test's views.
    art->Release();
    Frames(3);
    EXPECT_EQ(assets->LeaseCount(), assets->RetainedAssetCount());
}

void MediaTest::AddPictures(const QStringList& keys) {
    for (const QString& key : keys) {
        // All pictures look the same. Each decoding gives an image with its own cache key, which
        // unchanged copies share, and that key leads back to the name.
        const Sprite picture = DecodeSprite(FlatPng(Qt::red));
        art->Add(key, picture);
        m_keysOfPictures.insert(picture.cacheKey(), key);
    }
}

void MediaTest::ShowUnready(const QString& children) {
    LoadNetworkScene("ServiceHub { id: serviceHub }\n" + children, "import Dravelin.Services\nimport Dravelin.Media");
}

void MediaTest::Show(const QString& children) {
    Await(assets->EnsureReadyAsync());
    ShowUnready(children);
}

void MediaTest::SignIn() {
    room.SignIn();
    LoginData& account = *GameState::instance->CashUserData;
    account.LoginOk = true;
    // A failed assertion leaves only this function, not the test that called it.
    ASSERT_TRUE(
        Await(Ownership().EnsureReadyAsync(Ownership().BeginSession("test", account.ID, account.Token))).IsSuccess());
}

QString MediaTest::KeyShownBy(const QQuickItem* image) const {
    const auto picture = valueOf(image, "image").value<QImage>();
    return picture.isNull() ? "nothing" : m_keysOfPictures.value(picture.cacheKey(), "fallback");
}

CustomizationSessionCoordinator& MediaTest::Ownership() {
    return *ServiceHub::Instance->Customization();
}

} // namespace Dravelin
