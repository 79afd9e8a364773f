#include "kept/pages/CustomizationUI.h"

#include "account/ShopCatalogPolicy.h"
#include "kept/pages/BuyPanel.h"
#include "media/AssetSource.h"
#include "media/emoji/DeliveredEmojiView.h"
#include "services/legacy/CustomizationManager.h"

namespace Dravelin {

QML_COMPONENT(CustomizationUI)
QML_COMPONENT(CustomizationUIRecycle)

void CustomizationUI::BindUI(const Customize& custom, const QList<CustomizeConfig>& customizConfigUser,
                             QQuickItem* parentObj) {
    id = custom.idItem;
    category = custom.Category;
    isMultiSelect = custom.isMultySelect;
    catalogActive = custom.isActive;
    price = custom.price;
    m_picture = custom.source;
    m_group = isMultiSelect ? nullptr : parentObj;
    m_animatedItem.reset();
    if (animation)
        animation->Clear();

    const auto owned = std::ranges::find_if(customizConfigUser, [this](const CustomizeConfig& item) {
        return item.idGroup == category && item.idItem == id;
    });
    isBuy = owned != customizConfigUser.end() && owned->isBuy;
    isActive = owned != customizConfigUser.end() && owned->isActive;

    element()->setObjectName(QString("item%1-%2").arg(category).arg(id));
    setColour(bg, Background());
    setText(txtPrice, QString::number(price));
    setPictureKey(imgAvatar, m_picture);
    checkState();
}

void CustomizationUI::BindUICustom(const Customize& custom, const CustomizeCustom& customizeCustom,
                                   const QList<CustomizeConfig>& customizConfigUser, QQuickItem* parentObj) {
    BindUI(custom, customizConfigUser, parentObj);
    m_animatedItem = customizeCustom.idItem;
    Animate();
}

void CustomizationUI::checkState() {
    setShown(PricePanel, !isBuy);
    setChecked(tglActive, isBuy && isActive);
}

void CustomizationUI::Do() {
    if (!isBuy)
        return OfferToBuy();
    if (isActive)
        return;
    CustomizationManager::instance->SetActiveCustomization(
        category, id, isMultiSelect, true, [self = QPointer(this), item = std::pair(category, id)](bool isAccepted) {
            // A recycled cell may show another item by now.
            if (isAccepted && self && item == std::pair(self->category, self->id))
                self->MarkWorn();
        });
}

QColor CustomizationUI::Background() const {
    switch (category) {
    case CustomizationGroup::Avatar: return m_picture.section('/', -1).startsWith('B') ? bg0 : bg00;
    case CustomizationGroup::Frame: return bg1;
    case CustomizationGroup::Tombstone: return bg2;
    case CustomizationGroup::Emoji: return bg3;
    default: return bg0;
    }
}

void CustomizationUI::OfferToBuy() {
    if (!IsOnSale())
        return BuyPanel::instance->ShowPanelBuydisableCustomization(price, m_picture);
    BuyPanel::instance->ShowPanelBuyCustomization(
        price, m_picture, [group = category, item = id, isMulti = isMultiSelect] {
            CustomizationManager::instance->SetActiveCustomization(group, item, isMulti, false, {});
        });
}

void CustomizationUI::MarkWorn() {
    for (CustomizationUI* other : componentsInChildren<CustomizationUI>(m_group)) {
        other->isActive = false;
        other->checkState();
    }
    isActive = true;
    checkState();
}

void CustomizationUI::Animate() {
    AssetDeliveryService* assets = FindReadyAssets();
    if (m_animatedItem && assets && animation && animation->IsActive())
        Forget(animation->BindAsync(assets, *m_animatedItem, true));
}

} // namespace Dravelin
