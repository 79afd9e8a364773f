#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {
class CustomizationSessionCoordinator;
}

namespace Dravelin::Shop {

/// Tells which hand and microphone the player wears, from the moment the server has taken the change.
class ShopEquipmentPreview : public Component {
    Q_OBJECT
    /// Keys in asset delivery. Empty when it is not certain.
    SHOWN_VALUE(QString, hand, {})
    SHOWN_VALUE(QString, microphone, {})

public:
    void Refresh();

protected:
    void OnShown() override;
    void OnHidden() override;

private:
    QPointer<CustomizationSessionCoordinator> m_source;
};

} // namespace Dravelin::Shop
