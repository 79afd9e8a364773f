#pragma once

#include "account/CustomizationSessionCoordinator.h"
#include "tests/support/assets/ErrorText.h"
#include "tests/support/assets/ScriptedAssets.h"
#include "tests/support/net/RoomTest.h"

namespace Dravelin {

/// A scene with the service hub and the local servers. The hub delivers `art`, which is filled before `Show`.
class MediaTest : public RoomTest {
public:
    MediaTest();
    ~MediaTest() override;

    /// A small picture for each key, told apart by `KeyShownBy`.
    void AddPictures(const QStringList& keys);
    /// Loads the scene around `children`; the assets are not ready yet.
    void ShowUnready(const QString& children);
    void Show(const QString& children);
    /// Signs the ready account in and loads what it owns.
    void SignIn();

    QQuickItem* Element(const QString& name) const { return findElement(stage->Scene(), name); }
    /// The key of the picture on an image, else "fallback" or "nothing".
    QString KeyShownBy(const QQuickItem* image) const;
    QString KeyShownBy(const QString& name) const { return KeyShownBy(Element(name)); }
    int LoggedCount(const QString& part) const { return int(LogLines().filter(part).size()); }

    static CustomizationSessionCoordinator& Ownership();
    Local::Account& Account() { return servers->Accounts().Ready(); }

    const std::shared_ptr<ScriptedAssets> art = std::make_shared<ScriptedAssets>();
    const std::shared_ptr<AssetDeliveryService> assets =
        std::make_shared<AssetDeliveryService>(ScriptedAssets::Options(), art);

private:
    QHash<qint64, QString> m_keysOfPictures;
};

} // namespace Dravelin
