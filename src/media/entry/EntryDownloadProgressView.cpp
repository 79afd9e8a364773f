/*
 * Looks up the asset service on every frame while shown and passes its progress to the slider, so
 * a service that appears late or is replaced needs no notice.
 */
#include "media/entry/EntryDownloadProgressView.h"

namespace Dravelin {

QML_COMPONENT(EntryDownloadProgressView)

void EntryDownloadProgressView::Configure(QQuickItem* slider) {
    downloadSlider = slider;
    Present({});
}

void EntryDownloadProgressView::SetSource(AssetSource value) {
    m_source = std::move(value);
    if (IsActive())
        Follow();
}

void EntryDownloadProgressView::Follow() {
    const AssetDeliveryService* service = FindAssets(m_source);
    Present(service ? service->Progress() : AssetDeliveryProgress());
}

void EntryDownloadProgressView::Present(const AssetDeliveryProgress& progress) {
    // A download whose total is still zero shows no bar, and its fraction isn't asked for.
    const bool isDownloading = progress.Phase == AssetDeliveryPhase::Downloading && progress.TotalBytes > 0;
    setNumber(downloadSlider, isDownloading ? progress.Fraction() : 0);
    setShown(downloadSlider, isDownloading);
}

} // namespace Dravelin
