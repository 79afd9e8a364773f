#include "media/pictures/MappedImageBinding.h"

#include "ui/Toast.h"

namespace Dravelin {

void MappedImageBinding::Configure(VisibleCatalogSpriteView* target) {
    view = target;
    Clear();
}

void MappedImageBinding::SetSource(AssetSource value) {
    m_source = std::move(value);
    m_resolved = false;
    if (view)
        view->SetSource(m_source);
    Resolve();
}

void MappedImageBinding::Clear() {
    m_assigned = false;
    m_resolved = false;
    m_mappingError = nullptr;
    if (view)
        view->Clear();
}

void MappedImageBinding::Warn(const char* area, Throttle& nextToast, const QString& notice) const {
    Log::Warning(area, UnmappedMessage());
    if (IsActive() && nextToast.Pass())
        Toast::Show(notice);
}

void MappedImageBinding::OnFrame() {
    if (m_assigned && !m_resolved && m_nextCheck.Pass())
        Resolve();
}

void MappedImageBinding::Resolve() {
    if (!m_assigned || m_resolved || !view)
        return;
    const AssetDeliveryService* service = FindReadyAssets(m_source);
    if (!service)
        return;

    m_resolved = true;
    if (const auto key = LookUp(*service->Registry())) {
        m_mappingError = nullptr;
        view->Bind(*key);
    } else {
        view->Clear();
        m_mappingError = std::make_exception_ptr(AssetDeliveryException(UnmappedMessage()));
        ReportUnmapped();
    }
}

} // namespace Dravelin
