#pragma once

#include "engine/scene/Component.h"
#include "protocol/interaction/InteractionOffer.h"

namespace Dravelin::NewScenariosClient {

/// The token of one offer in a tray of the board. It tells what the player does with it: a tap, or dropping it on the
/// card of a seat that the offer allows. Places are those of the design area.
class GenericAbilityView : public Component {
    Q_OBJECT
    SHOWN_VALUE(QString, title, {})
    SHOWN_VALUE(QVariantList, layers, {})
    SHOWN_VALUE(bool, canAct, false)
    /// The player drags it onto a card, instead of tapping it.
    SHOWN_VALUE(bool, isDropped, false)
    SHOWN_VALUE(bool, dragging, false)

public:
    /// Ends a drag unless it is the same revision in the same window.
    void Bind(const InteractionOffer& offer, bool canSubmit);
    /// Moves it to another tray.
    void SetHomeParent(QQuickItem* tray);

    Q_INVOKABLE void Tap();
    Q_INVOKABLE void BeginDrag() { Publish(dragging, canAct && isDropped); }
    Q_INVOKABLE void Drop(QPointF place);
    Q_INVOKABLE void EndDrag() { Publish(dragging, false); }

signals:
    void activated(std::optional<int> seat);

protected:
    void OnHidden() override { EndDrag(); }

private:
    std::optional<int> AllowedSeatAt(QPointF place) const;

    InteractionOffer m_offer;
};

} // namespace Dravelin::NewScenariosClient
