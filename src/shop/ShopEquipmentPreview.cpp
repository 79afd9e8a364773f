#include "shop/ShopEquipmentPreview.h"

#include "account/Appearance.h"
#include "account/CustomizationSessionCoordinator.h"
#include "account/ShopCatalogPolicy.h"
#include "services/hub/ServiceHub.h"
#include "settings/GameState.h"

namespace Dravelin::Shop {

QML_COMPONENT(ShopEquipmentPreview)

void ShopEquipmentPreview::OnShown() {
    m_source = ServiceHub::Instance ? ServiceHub::Instance->Customization() : nullptr;
    if (m_source)
        connect(m_source, &CustomizationSessionCoordinator::AppearanceCommitted, this, &ShopEquipmentPreview::Refresh);
    connect(GameState::instance, &GameState::accountChanged, this, &ShopEquipmentPreview::Refresh);
    Refresh();
}

void ShopEquipmentPreview::OnHidden() {
    disconnect(GameState::instance, nullptr, this, nullptr);
    if (m_source)
        disconnect(m_source, nullptr, this, nullptr);
    m_source = nullptr;
}

void ShopEquipmentPreview::Refresh() {
    const auto owned = m_source ? m_source->Read(m_source->Session()).ValueOrDefault() : MemoryOwnershipView();
    const auto worn = [&owned](int group) {
        AppearanceSelectionState state;
        const std::optional<int> item = SelfProfileAppearanceResolver::SelectActive(owned, group, state);
        return item ? ShopCatalogPolicy::Key(group, *item) : QString();
    };
    Publish(hand, worn(CustomizationGroup::Hand));
    Publish(microphone, worn(CustomizationGroup::Microphone));
}

} // namespace Dravelin::Shop
