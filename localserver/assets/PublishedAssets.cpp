#include "localserver/assets/PublishedAssets.h"

#include "account/ShopCatalogPolicy.h"
#include "assets/catalog/AssetCatalog.h"
#include "assets/catalog/AssetManifest.h"
#include "core/Files.h"
#include "localserver/customization/ShopStock.h"

#include <QDirIterator>

namespace Dravelin::Local {

namespace {

std::optional<AssetKind> KindOfFile(const QString& name) {
    static const QHash<QString, AssetKind> kinds{{"png", AssetKind::Sprite},
                                                 {"jpg", AssetKind::Sprite},
                                                 {"json", AssetKind::EmojiAnimation},
                                                 {"mp4", AssetKind::VideoClip},
                                                 {"webm", AssetKind::VideoClip}};
    const auto found = kinds.find(QFileInfo(name).suffix());
    return found == kinds.end() ? std::nullopt : std::optional(*found);
}

QStringList FileNamesIn(const QDir& folder) {
    QStringList names;
    for (QDirIterator file(folder.path(), QDir::Files, QDirIterator::Subdirectories); file.hasNext();)
        names.append(folder.relativeFilePath(file.next()));
    names.sort();
    return names;
}

/// Large files of which a player sees few are left until they are asked for.
bool IsRequired(const AssetCatalogEntry& entry) {
    return entry.AssetType != AssetKind::VideoClip && !entry.Key.startsWith("room-background/");
}

void AddToTables(const QString& key, AssetManifest& manifest) {
    static const QRegularExpression numbered(R"(^([a-z-]+)/(\d+)(?:/(\d+))?$)");
    const QRegularExpressionMatch match = numbered.match(key);
    const QString folder = match.captured(1);
    const int first = match.captured(2).toInt();
    const int second = match.captured(3).toInt();

    for (int group = 0; group < CustomizationGroup::Count; ++group) {
        if (match.hasMatch() && key == ShopCatalogPolicy::Key(group, first))
            manifest.legacySources.append({PictureSource(group, first), key});
    }
    if (folder == "room-background") {
        manifest.roomBackgrounds.append({first, key});
    } else if (folder == "scenario") {
        manifest.legacyScenarioImages.append({first, key});
    } else if (folder == "scenario-image") {
        manifest.scenarioImages.append({first, key});
    } else if (folder == "role") {
        manifest.legacyRoles.append({first, second, key});
    } else if (folder == "modern-role") {
        manifest.modernRoles.append({first, second, key});
    } else if (folder == "sticker") {
        if (manifest.stickerPacks.isEmpty() || manifest.stickerPacks.last().id != first)
            manifest.stickerPacks.append({first});
        manifest.stickerPacks.last().members.append(key);
    }
}

} // namespace

PublishedAssets PublishedAssets::Of(const QStringList& folders, const AssetDeliveryOptions& client) {
    PublishedAssets published;
    AssetCatalog catalog{AssetFormat, client.ExpectedCatalogVersion};
    AssetManifest manifest{AssetFormat};

    for (const QDir root : folders) {
        for (const QString& name : FileNamesIn(root)) {
            const auto kind = KindOfFile(name);
            const auto content = kind ? ReadFile(root.filePath(name), AssetFile::MaxBytes) : std::nullopt;
            if (!content || content->isEmpty())
                continue;

            const AssetCatalogEntry entry{name.left(name.lastIndexOf('.')), name, *kind, QFileInfo(name).fileName()};
            manifest.entries.append(entry);
            AddToTables(entry.Key, manifest);

            AssetFile file{name, content->size(), Sha256Of(*content)};
            if (IsRequired(entry))
                file.labels = {client.RequiredLabel};
            catalog.files.append(file);
            published.paths.insert(file.sha256, root.filePath(name));
        }
    }

    published.manifest = WriteJson(ToJson(manifest));
    catalog.files.append({client.ManifestAddress, published.manifest.size(), Sha256Of(published.manifest)});
    published.catalog = WriteJson(ToJson(catalog));
    return published;
}

} // namespace Dravelin::Local
