#include "interaction/generic/AbilityPicture.h"

#include "engine/scene/Component.h"
#include "media/scenarios/ScenarioAssetCatalog.h"

namespace Dravelin::NewScenariosClient {

QML_TYPE(AbilityPicture)

void AbilityPicture::SetImageId(int id) {
    if (std::exchange(m_imageId, id) == id)
        return;
    auto* catalog = id >= 0 ? ScenarioAssetCatalog::Instance() : nullptr;
    SetImage(catalog ? catalog->GetAbilityImage(id) : QImage());
    emit imageIdChanged();
}

} // namespace Dravelin::NewScenariosClient
