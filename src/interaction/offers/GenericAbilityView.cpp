#include "interaction/offers/GenericAbilityView.h"

#include "scenarios/client/InteractionFormDraft.h"
#include "table/cards/GameItem.h"
#include "ui/Toast.h"
#include "ui/text/InteractionText.h"

namespace Dravelin::NewScenariosClient {

QML_COMPONENT(GenericAbilityView)

void GenericAbilityView::Bind(const InteractionOffer& offer, bool canSubmit) {
    if (!canSubmit || offer.Key() != m_offer.Key())
        EndDrag();
    m_offer = offer;
    Publish(title, InteractionText::PlainFromRight(offer.Header));
    Publish(layers, QVariantList(offer.ImageLayers.begin(), offer.ImageLayers.end()));
    Publish(canAct, canSubmit);
    Publish(isDropped, offer.Trigger == OfferTrigger::Drop);
}

void GenericAbilityView::SetHomeParent(QQuickItem* tray) {
    if (!tray || element()->parentItem() == tray)
        return;
    EndDrag();
    moveUnder(element(), tray);
}

void GenericAbilityView::Tap() {
    if (!canAct)
        return;
    if (isDropped)
        Toast::Show("ابزار را بکشید و روی یک بازیکن رها کنید.");
    else
        emit activated(std::nullopt);
}

void GenericAbilityView::Drop(QPointF place) {
    if (canAct && !isDropped && !boundsOf(element()).contains(place))
        Toast::Show("این ابزار را فقط لمس کنید.");
    if (!dragging)
        return;
    EndDrag();
    if (const auto seat = AllowedSeatAt(place))
        emit activated(seat);
}

std::optional<int> GenericAbilityView::AllowedSeatAt(QPointF place) const {
    const InteractionFormDraft draft(m_offer);
    for (const QQuickItem* hit : elementsAt(place))
        if (const auto* card = componentOf<GameItem>(hit);
            card && draft.IsPlayerAllowed(FieldId::Target, card->IdInRoom))
            return card->IdInRoom;
    return std::nullopt;
}

} // namespace Dravelin::NewScenariosClient
