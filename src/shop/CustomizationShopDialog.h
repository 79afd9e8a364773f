#pragma once

#include "engine/scene/Component.h"
#include "shop/CustomizationShopCard.h"

namespace Dravelin::Shop {

/// Asks before an item is bought. The scene offers the button only once it shows what is sold.
class CustomizationShopDialog : public Component {
    Q_OBJECT
    SHOWN_VALUE(int, price, 0)
    /// The item's picture in asset delivery; a pack of stickers shows these instead.
    SHOWN_VALUE(QString, picture, {})
    SHOWN_VALUE(int, stickerPack, -1)
    SHOWN_VALUE(int, emoji, -1)

public:
    /// `action` runs once at most.
    void Show(const CustomizationShopCard& card, Action action);
    Q_INVOKABLE void Close();
    Q_INVOKABLE void Accept();

private:
    Action m_accepted;
};

} // namespace Dravelin::Shop
