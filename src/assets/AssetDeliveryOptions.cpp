/*
 * Checks delivery options before use and throws at the first rule that is broken.
 * ResolveForPlatform demands a catalogue address even of disabled options, which Validate by
 * itself lets through.
 */
#include "assets/AssetDeliveryOptions.h"

#include "assets/AssetDeliveryException.h"
#include "core/Loopback.h"

#include <QUrl>

namespace Dravelin {

namespace {

void Require(bool condition, const char* message) {
    if (!condition)
        throw AssetDeliveryException(message);
}

} // namespace

AssetDeliveryOptions AssetDeliveryOptions::ResolveForPlatform(const AssetDeliveryOptions& options, AssetPlatform) {
    Require(!options.CatalogUrl.trimmed().isEmpty(), "No content catalog is configured for this platform.");
    options.Validate();
    return options;
}

void AssetDeliveryOptions::Validate() const {
    if (!Enabled)
        return;
    const QUrl url(CatalogUrl, QUrl::StrictMode);
    // Plain HTTP needs both flags and a loopback host; if one is missing, only HTTPS passes.
    const bool isLocalHttp = url.scheme() == "http" && AllowLocalHttp && LocalEditorOnly && IsLoopbackCatalog();
    Require(url.isValid() && !url.host().isEmpty() && (url.scheme() == "https" || isLocalHttp),
            "CatalogUrl requires HTTPS, or explicitly enabled loopback HTTP for the local Editor.");
    // Only the path counts, and case matters: "catalog.json?x=1" passes, "catalog.JSON" does not.
    Require(url.path().endsWith(".json"), "CatalogUrl must name a .json file.");
    Require(!ExpectedCatalogVersion.isEmpty() && !RequiredLabel.isEmpty() && !ManifestAddress.isEmpty(),
            "A catalog version, a required label and a manifest address are required.");
    // Both ends are allowed: 32 passes, 33 throws. At 0 the pool could never start a load.
    Require(MaxConcurrentLoads >= 1 && MaxConcurrentLoads <= 32, "MaxConcurrentLoads must be 1 to 32.");
    Require(DownloadAttempts >= 1 && DownloadAttempts <= 10, "DownloadAttempts must be 1 to 10.");
    // Zero is valid and means that no idle asset taking up memory is kept.
    Require(IdleCacheBytes >= 0, "IdleCacheBytes must not be negative.");
}

bool AssetDeliveryOptions::IsLoopbackCatalog() const {
    const QString host = QUrl(CatalogUrl).host();
    return IsLoopback(host);
}

} // namespace Dravelin
