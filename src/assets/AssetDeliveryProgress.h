#pragma once

#include <QtGlobal>

#include <algorithm>

namespace Dravelin {

enum class AssetDeliveryPhase { CheckingCatalog, Downloading, Ready, Failed };

struct AssetDeliveryProgress {
    AssetDeliveryPhase Phase = AssetDeliveryPhase::CheckingCatalog;
    qint64 DownloadedBytes = 0;
    qint64 TotalBytes = 0;

    /// From 0 to 1; 0 when there is nothing to download.
    double Fraction() const { return TotalBytes < 1 ? 0 : std::clamp(double(DownloadedBytes) / TotalBytes, 0.0, 1.0); }
};

} // namespace Dravelin
