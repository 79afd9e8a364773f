#include "media/pictures/ScenarioImageBinding.h"

namespace Dravelin {

QML_COMPONENT(ScenarioImageBinding)

std::optional<QString> ScenarioImageBinding::LookUp(const AssetCatalogRegistry& registry) const {
    return m_identity.usesImageId ? registry.TryGetScenarioImageKey(m_identity.id)
                                  : registry.TryGetLegacyScenarioImageKey(m_identity.id);
}

QString ScenarioImageBinding::UnmappedMessage() const {
    return QString("Unknown scenario image %1 %2")
        .arg(m_identity.usesImageId ? "ImageId" : "legacy index")
        .arg(m_identity.id);
}

void ScenarioImageBinding::ReportUnmapped() {
    static Throttle nextToast(3);
    Warn("[ScenarioImage] ", nextToast, "خطا در بارگذاری تصویر سناریو؛ دوباره تلاش کنید.");
}

} // namespace Dravelin
