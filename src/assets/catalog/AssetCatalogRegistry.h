#pragma once

#include "assets/catalog/AssetManifest.h"

#include <QHash>

namespace Dravelin {

/// The loaded manifest, checked and indexed. It never changes. What throws, throws AssetDeliveryException.
class AssetCatalogRegistry {
public:
    /// Throws when a key or row stands twice, or a table names a key that the manifest lacks.
    explicit AssetCatalogRegistry(const AssetManifest& manifest);

    const QList<AssetCatalogEntry>& Entries() const { return m_entries; }
    bool Contains(const QString& key) const { return m_indexOfKey.contains(key); }

    const AssetCatalogEntry& Get(const QString& key) const;
    QString GetLegacySourceKey(int source) const;
    QStringList GetStickerPackMembers(int packId) const;

    std::optional<QString> TryGetRoleImageKey(bool modern, int scenarioId, int roleId) const;
    std::optional<QString> TryGetRoomBackgroundKey(int runtimeId) const;
    std::optional<QString> TryGetScenarioImageKey(int imageId) const;
    std::optional<QString> TryGetLegacyScenarioImageKey(int index) const;
    bool HasModernRoleImages(int scenarioId) const { return m_modernRoles.contains(scenarioId); }

private:
    using KeysById = QHash<int, QString>;
    using KeysByScenario = QHash<int, KeysById>;

    void AddRow(KeysById& table, int id, const QString& key) const;
    KeysById Index(const QList<AssetManifest::IdRow>& rows) const;
    KeysByScenario Index(const QList<AssetManifest::RoleRow>& rows) const;

    QList<AssetCatalogEntry> m_entries;
    QHash<QString, qsizetype> m_indexOfKey;
    KeysById m_legacySources;
    KeysById m_roomBackgrounds;
    KeysById m_scenarioImages;
    KeysById m_legacyScenarioImages;
    KeysByScenario m_modernRoles;
    KeysByScenario m_legacyRoles;
    QHash<int, QStringList> m_stickerPacks;
};

} // namespace Dravelin
