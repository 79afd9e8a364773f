#pragma once

#include "assets/catalog/AssetDocument.h"
#include "assets/content/Asset.h"

#include <QStringList>

namespace Dravelin {

/// What a semantic key such as "avatar/12" stands for.
struct AssetCatalogEntry {
    QString Key;
    /// Names its file in the catalogue. Several keys may share one.
    QString Address;
    AssetKind AssetType = AssetKind::Sprite;
    /// The name of the file it was made from; for people only.
    QString ResolvedAssetName;

    static void Fields(auto& self, auto&& field) {
        field("key", self.Key);
        field("address", self.Address);
        field("type", self.AssetType);
        field("name", self.ResolvedAssetName);
    }
};

/// The manifest as it travels: all keys, and the tables that lead from the game's numbers to keys.
struct AssetManifest {
    struct IdRow {
        int id = 0;
        QString key;
        RECORD(id, key)
    };
    struct RoleRow {
        int scenario = 0;
        int role = 0;
        QString key;
        RECORD(scenario, role, key)
    };
    struct StickerPack {
        int id = 0;
        QStringList members;
        RECORD(id, members)
    };

    int format = 0;
    QList<AssetCatalogEntry> entries;
    QList<IdRow> legacySources;
    QList<IdRow> roomBackgrounds;
    QList<IdRow> scenarioImages;
    QList<IdRow> legacyScenarioImages;
    QList<RoleRow> modernRoles;
    QList<RoleRow> legacyRoles;
    QList<StickerPack> stickerPacks;
    RECORD(format, entries, legacySources, roomBackgrounds, scenarioImages, legacyScenarioImages, modernRoles,
           legacyRoles, stickerPacks)
};

} // namespace Dravelin
