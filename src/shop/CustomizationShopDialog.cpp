#include "shop/CustomizationShopDialog.h"

#include "account/ShopCatalogPolicy.h"

namespace Dravelin::Shop {

QML_COMPONENT(CustomizationShopDialog)

void CustomizationShopDialog::Show(const CustomizationShopCard& card, Action action) {
    m_accepted = std::move(action);
    const bool isPack = card.group == CustomizationGroup::StickerPack;
    Publish(price, card.price);
    Publish(picture, isPack ? QString() : card.key);
    Publish(stickerPack, isPack ? card.item : -1);
    Publish(emoji, card.group == CustomizationGroup::Emoji ? card.item : -1);
    show(element());
}

void CustomizationShopDialog::Close() {
    m_accepted = nullptr;
    hide(element());
    // The next item must load its own preview first, even if it is the same.
    Publish(picture, {});
    Publish(stickerPack, -1);
    Publish(emoji, -1);
}

void CustomizationShopDialog::Accept() {
    const Action accepted = std::exchange(m_accepted, nullptr);
    Close();
    if (accepted)
        accepted();
}

} // namespace Dravelin::Shop
