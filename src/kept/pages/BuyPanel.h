#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Asks before an item is bought. The customization page owns it.
class BuyPanel : public Component {
    Q_OBJECT
    SCENE_INSTANCE(BuyPanel, instance)
    ELEMENT(imgBuyCutomization)
    ELEMENT(txtBuyCutomization)
    ELEMENT(btnBuyCutomization)

public:
    void ShowPanelBuyCustomization(int price, const QString& source, Action OnBuyFinish);
    /// For an item that is not on sale.
    void ShowPanelBuydisableCustomization(int price, const QString& source) {
        ShowPanelBuyCustomization(price, source, {});
    }
    Q_INVOKABLE void Buy();

private:
    Action m_buy;
};

} // namespace Dravelin
