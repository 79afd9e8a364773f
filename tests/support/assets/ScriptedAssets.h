#pragma once

#include "assets/AssetDeliveryService.h"
#include "assets/backend/AssetDeliveryBackend.h"

#include <QSet>

namespace Dravelin {

/// An asset backend in memory, whose loads a test can hold up and spoil. It pays no heed to cancellation, so that a
/// held load really arrives late.
class ScriptedAssets : public IAssetDeliveryBackend,
                       public IAssetCatalogSession,
                       public std::enable_shared_from_this<ScriptedAssets> {
public:
    static AssetDeliveryOptions Options();

    /// A small picture of one colour.
    void Add(const QString& key, QColor colour);
    void Add(const QString& key, Asset asset);
    /// Loads that begin from now on wait for `Release`.
    void Hold() { m_gate.emplace(); }
    void Release();

    AssetManifest manifest;
    QSet<QString> failing;
    /// The keys of all loads that began, in order.
    QStringList loads;

    Task<std::shared_ptr<IAssetCatalogSession>> OpenAsync(AssetDeliveryOptions, DownloadProgress report,
                                                          CancellationToken) override;
    std::shared_ptr<const AssetCatalogRegistry> Registry() const override;
    Task<Asset> LoadAsync(AssetCatalogEntry entry, CancellationToken) override;

private:
    Task<> PassGate();

    QHash<QString, Asset> m_assets;
    std::optional<Completion<>> m_gate;
};

} // namespace Dravelin
