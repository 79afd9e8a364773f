#include "assets/catalog/AssetCatalogRegistry.h"

namespace Dravelin {

namespace {

std::optional<QString> Find(const QHash<int, QString>& table, int id) {
    const auto found = table.find(id);
    return found == table.end() ? std::nullopt : std::optional(*found);
}

} // namespace

AssetCatalogRegistry::AssetCatalogRegistry(const AssetManifest& manifest) : m_entries(manifest.entries) {
    for (const AssetCatalogEntry& entry : manifest.entries) {
        if (entry.Key.isEmpty() || Contains(entry.Key))
            throw AssetDeliveryException("Manifest keys must be nonempty and unique.");
        if (entry.Address.isEmpty() || size_t(entry.AssetType) >= std::variant_size_v<Asset>)
            throw AssetDeliveryException("Invalid manifest entry: " + entry.Key);
        m_indexOfKey.insert(entry.Key, m_indexOfKey.size());
    }

    m_legacySources = Index(manifest.legacySources);
    m_roomBackgrounds = Index(manifest.roomBackgrounds);
    m_scenarioImages = Index(manifest.scenarioImages);
    m_legacyScenarioImages = Index(manifest.legacyScenarioImages);
    m_modernRoles = Index(manifest.modernRoles);
    m_legacyRoles = Index(manifest.legacyRoles);

    for (const AssetManifest::StickerPack& pack : manifest.stickerPacks) {
        if (m_stickerPacks.contains(pack.id))
            throw AssetDeliveryException(QString("Repeated sticker pack: %1").arg(pack.id));
        QStringList& members = m_stickerPacks[pack.id];
        for (const QString& member : pack.members)
            members.append(Get(member).Key);
    }
}

const AssetCatalogEntry& AssetCatalogRegistry::Get(const QString& key) const {
    const auto found = m_indexOfKey.find(key);
    if (found == m_indexOfKey.end())
        throw AssetDeliveryException("Unknown asset key: " + key);
    return m_entries[*found];
}

QString AssetCatalogRegistry::GetLegacySourceKey(int source) const {
    if (!m_legacySources.contains(source))
        throw AssetDeliveryException(QString("Unknown legacy source index: %1").arg(source));
    return m_legacySources[source];
}

QStringList AssetCatalogRegistry::GetStickerPackMembers(int packId) const {
    if (!m_stickerPacks.contains(packId))
        throw AssetDeliveryException(QString("Unknown sticker pack: %1").arg(packId));
    return m_stickerPacks[packId];
}

std::optional<QString> AssetCatalogRegistry::TryGetRoleImageKey(bool modern, int scenarioId, int roleId) const {
    if (scenarioId < 0 || roleId < 0)
        return std::nullopt;
    return Find((modern ? m_modernRoles : m_legacyRoles).value(scenarioId), roleId);
}

std::optional<QString> AssetCatalogRegistry::TryGetRoomBackgroundKey(int runtimeId) const {
    return Find(m_roomBackgrounds, runtimeId);
}

std::optional<QString> AssetCatalogRegistry::TryGetScenarioImageKey(int imageId) const {
    return Find(m_scenarioImages, imageId);
}

std::optional<QString> AssetCatalogRegistry::TryGetLegacyScenarioImageKey(int index) const {
    return Find(m_legacyScenarioImages, index);
}

void AssetCatalogRegistry::AddRow(KeysById& table, int id, const QString& key) const {
    if (table.contains(id))
        throw AssetDeliveryException("Repeated row in a manifest table: " + key);
    table.insert(id, Get(key).Key);
}

AssetCatalogRegistry::KeysById AssetCatalogRegistry::Index(const QList<AssetManifest::IdRow>& rows) const {
    KeysById table;
    for (const AssetManifest::IdRow& row : rows)
        AddRow(table, row.id, row.key);
    return table;
}

AssetCatalogRegistry::KeysByScenario AssetCatalogRegistry::Index(const QList<AssetManifest::RoleRow>& rows) const {
    KeysByScenario table;
    for (const AssetManifest::RoleRow& row : rows)
        AddRow(table[row.scenario], row.role, row.key);
    return table;
}

} // namespace Dravelin
