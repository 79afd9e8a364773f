#pragma once

#include "core/Record.h"

#include <QStringList>

namespace Dravelin {

/// Whose catalogue is meant. The Linux client reads the one made for Android.
enum class AssetPlatform { Android };

/// Where delivered assets come from, and how many may be loaded and kept.
struct AssetDeliveryOptions {
    bool Enabled = false;
    QString CatalogUrl;
    QString ExpectedCatalogVersion = "cust180-prototype-v1";
    bool AllowLocalHttp = false;
    bool LocalEditorOnly = true;
    int MaxConcurrentLoads = 4;
    int DownloadAttempts = 3;
    /// Files with this label are downloaded before the service is ready, the others when they are first asked for.
    QString RequiredLabel = "prototype-all";
    QString ManifestAddress = "drv180/manifest";
    /// When there are any, they take the place of the system's chain of trust.
    QStringList PinnedPublicKeyHashes;
    /// How much memory assets without a lease may hold.
    qint64 IdleCacheBytes = 48 * 1024 * 1024;

    RECORD(Enabled, CatalogUrl, ExpectedCatalogVersion, AllowLocalHttp, LocalEditorOnly, MaxConcurrentLoads,
           DownloadAttempts, RequiredLabel, ManifestAddress, PinnedPublicKeyHashes, IdleCacheBytes)

    /// A validated copy. Throws AssetDeliveryException.
    static AssetDeliveryOptions ResolveForPlatform(const AssetDeliveryOptions& options, AssetPlatform platform);

    /// Throws AssetDeliveryException. Options that are not enabled are always valid.
    void Validate() const;
    bool IsLoopbackCatalog() const;
};

} // namespace Dravelin
