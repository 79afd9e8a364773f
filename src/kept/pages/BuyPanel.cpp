#include "kept/pages/BuyPanel.h"

namespace Dravelin {

QML_COMPONENT(BuyPanel)

void BuyPanel::ShowPanelBuyCustomization(int price, const QString& source, Action OnBuyFinish) {
    m_buy = std::move(OnBuyFinish);
    setPictureKey(imgBuyCutomization, source);
    setText(txtBuyCutomization, QString::number(price));
    setInteractable(btnBuyCutomization, bool(m_buy));
    show(element());
}

void BuyPanel::Buy() {
    hide(element());
    if (const Action buy = std::exchange(m_buy, {}))
        buy();
}

} // namespace Dravelin
