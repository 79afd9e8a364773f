#include "guide/pictures/GuideImageView.h"

#include "media/AssetSource.h"

namespace Dravelin::Guide {

QML_COMPONENT(GuideImageView)

void GuideImageView::Bind(const QVariantMap& record, int scenario, bool isRole) {
    const QVariant preset = record["imagePresetId"];
    const GuideImage image{preset.isNull() ? std::nullopt : std::optional(preset.toInt()),
                           record["imageUrl"].toString()};
    const bool isBound = !record.isEmpty();
    if (isBound == m_isBound && image == m_image && scenario == m_scenario && isRole == m_isRole)
        return;
    m_isBound = isBound;
    m_image = image;
    m_scenario = scenario;
    m_isRole = isRole;
    Reset();
    CheckAfterLayout();
}

bool GuideImageView::Load() {
    const bool isReady = !m_image.Preset || FindReadyAssets();
    if (!isReady || !GuideImages::instance)
        return false;
    Forget(LoadAsync());
    return true;
}

void GuideImageView::Unload() {
    m_load.End();
    m_lease = {};
    setPicture(target, fallback);
    emit published();
}

Task<> GuideImageView::LoadAsync() {
    const Scope load = m_load.Begin({});
    try {
        m_lease = co_await load(GuideImages::instance->Acquire(m_image, m_scenario, m_isRole, load.Token()));
    } catch (const std::exception& error) {
        load.ThrowIfOver();
        Log::Warning("GuideImage", error.what());
        co_return;
    }
    setPicture(target, m_lease.Sprite);
    emit published();
}

} // namespace Dravelin::Guide
