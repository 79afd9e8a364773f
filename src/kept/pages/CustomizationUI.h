#pragma once

#include "engine/scene/Component.h"
#include "protocol/records/Customize.h"

Q_MOC_INCLUDE("media/emoji/DeliveredEmojiView.h")

namespace Dravelin {

class DeliveredEmojiView;

/// One item of the customization page: its picture, and its price or the mark that it is worn. A tap buys or wears it.
/// Binding replaces everything of the item before.
class CustomizationUI : public Component {
    Q_OBJECT
    ELEMENT(imgAvatar)
    /// Plays an animated item in place of its picture.
    REFERENCE(Dravelin::DeliveredEmojiView, animation)
    ELEMENT(txtPrice)
    ELEMENT_AS(pricePanel, PricePanel)
    ELEMENT(tglActive)
    ELEMENT(bg)
    SETTING(QColor, bg0, {})
    SETTING(QColor, bg00, {})
    SETTING(QColor, bg1, {})
    SETTING(QColor, bg2, {})
    SETTING(QColor, bg3, {})

public:
    int id = -1;
    int category = 0;
    bool isMultiSelect = false;
    bool isActive = false;
    bool isBuy = false;
    bool catalogActive = false;
    int price = 0;

    /// Of the single-select rows under `parentObj`, one at most is marked.
    void BindUI(const Customize& custom, const QList<CustomizeConfig>& customizConfigUser, QQuickItem* parentObj);
    void BindUICustom(const Customize& custom, const CustomizeCustom& customizeCustom,
                      const QList<CustomizeConfig>& customizConfigUser, QQuickItem* parentObj);
    void checkState();
    Q_INVOKABLE void Do();

protected:
    virtual bool IsOnSale() const { return catalogActive; }

    void OnShown() override {
        After(EndOfFrame(), [this] { Animate(); });
    }

private:
    QColor Background() const;
    void OfferToBuy();
    void MarkWorn();
    void Animate();

    QString m_picture;
    std::optional<int> m_animatedItem;
    QPointer<QQuickItem> m_group;
};

/// One item of the customization page as a cell of the recycled avatar grid, where every item can be bought.
class CustomizationUIRecycle : public CustomizationUI {
    Q_OBJECT

protected:
    bool IsOnSale() const override { return true; }
};

} // namespace Dravelin
