#include "tests/support/assets/ScriptedAssets.h"

#include "tests/support/assets/SampleArt.h"

namespace Dravelin {

AssetDeliveryOptions ScriptedAssets::Options() {
    return {.Enabled = true, .CatalogUrl = "https://assets.invalid/catalog.json"};
}

void ScriptedAssets::Add(const QString& key, QColor colour) {
    Add(key, DecodeSprite(FlatPng(colour)));
}

void ScriptedAssets::Add(const QString& key, Asset asset) {
    manifest.entries.append({key, key, AssetKind(asset.index())});
    m_assets.insert(key, asset);
}

void ScriptedAssets::Release() {
    if (const auto gate = std::exchange(m_gate, std::nullopt))
        gate->TrySet();
}

Task<std::shared_ptr<IAssetCatalogSession>> ScriptedAssets::OpenAsync(AssetDeliveryOptions, DownloadProgress report,
                                                                      CancellationToken) {
    report(1, 4);
    co_await PassGate();
    co_return std::shared_ptr<IAssetCatalogSession>(shared_from_this());
}

std::shared_ptr<const AssetCatalogRegistry> ScriptedAssets::Registry() const {
    return std::make_shared<const AssetCatalogRegistry>(manifest);
}

Task<Asset> ScriptedAssets::LoadAsync(AssetCatalogEntry entry, CancellationToken) {
    loads.append(entry.Key);
    co_await PassGate();
    if (failing.contains(entry.Key))
        throw AssetDeliveryException("The download failed.");
    co_return m_assets.value(entry.Key);
}

Task<> ScriptedAssets::PassGate() {
    if (const auto gate = m_gate)
        co_await *gate;
}

} // namespace Dravelin
