#include "interaction/offers/GenericDecisionPanel.h"

#include "interaction/offers/OfferOptions.h"
#include "scenarios/details/DetailValue.h"
#include "ui/text/InteractionText.h"

namespace Dravelin::NewScenariosClient {
namespace {

QVariantMap Describe(const InteractionField& field, const InteractionOffer& offer, bool isOnly) {
    const bool hasSeats = field.Kind == FieldKind::Player;
    QVariantList options;
    for (const int seat : field.AllowedTargets)
        options += SeatOption(seat, SeatName(seat));
    for (const InteractionOption& option : field.Options)
        options += ChoiceOption(option);
    return {
        {"id", int(field.Id)},
        {"caption", isOnly && field.Label == offer.Header ? QString() : InteractionText::PlainFromRight(field.Label)},
        {"perLine", hasSeats                                  ? 3
                    : offer.Layout == OfferLayout::Horizontal ? 2
                                                              : 1},
        {"differsFrom", field.DifferentFromField ? int(*field.DifferentFromField) : -1},
        {"options", options}};
}

} // namespace

QML_COMPONENT(GenericDecisionPanel)

void GenericDecisionPanel::Initialize(InteractionClientController& state, Submitter submit) {
    m_controller = &state;
    m_submit = std::move(submit);
}

void GenericDecisionPanel::Show(const InteractionOffer& offer, std::optional<int> target) {
    // Another question comes into view anew, from its beginning.
    hide(element());
    m_draft.emplace(offer);
    const bool isTaken = target && m_draft->SetPlayer(FieldId::Target, *target);
    Publish(droppedTarget, isTaken && offer.Trigger == OfferTrigger::Drop ? *target : -1);
    Rebind(offer);
    show(element());
}

void GenericDecisionPanel::Rebind(const InteractionOffer& offer) {
    if (!m_draft)
        return;
    m_draft->Rebind(offer, true);
    if (droppedTarget >= 0 && m_draft->Decision().Target != droppedTarget)
        return Close();

    QVariantList described;
    for (const InteractionField& field : m_draft->Fields())
        if (droppedTarget < 0 || field.Id != FieldId::Target)
            described += Describe(field, offer, m_draft->Fields().size() == 1);
    Publish(header, InteractionText::PlainFromRight(offer.Header));
    Publish(body, InteractionText::PlainFromRight(offer.Text));
    Publish(fields, described);
    Publish(hasConfirm, offer.Confirmation || offer.Mode == OfferMode::Action);
    RefreshInteraction();
    UpdateTimer();
}

void GenericDecisionPanel::RefreshInteraction() {
    const auto seat = [](std::optional<int> value) { return value ? QVariant(*value) : QVariant(); };
    const InteractionDecision& decision = m_draft->Decision();
    QString refusal;
    Publish(chosen, {seat(decision.Target), seat(decision.Origin), decision.Choice.value_or(QString())});
    Publish(canAct, m_controller->CanSubmitOffer(m_draft->Offer().Id, refusal));
    Publish(canConfirm, canAct && m_draft->IsComplete());
}

void GenericDecisionPanel::Choose(int field, const QVariant& value) {
    if (!m_draft || !canAct)
        return;
    const FieldId id{field};
    if (!(id == FieldId::Choice ? m_draft->SetChoice(value.toString()) : m_draft->SetPlayer(id, value.toInt())))
        return;
    RefreshInteraction();
    if (!m_draft->Offer().Confirmation)
        Submit();
}

void GenericDecisionPanel::Submit() {
    // What the answer brings about may close the panel within this call.
    if (canConfirm && m_submit(InteractionFormDraft(*m_draft)))
        Close();
}

void GenericDecisionPanel::Close() {
    if (!m_draft)
        return;
    m_draft.reset();
    Publish(canAct, false);
    Publish(canConfirm, false);
    hide(element());
    emit Closed();
}

void GenericDecisionPanel::UpdateTimer() {
    if (!m_draft || !m_controller)
        return;
    const InteractionOffer& offer = m_draft->Offer();
    const bool isCollecting = offer.SelectionRemainingMs == 0 && offer.CollectionRemainingMs > 0;
    if (offer.SelectionRemainingMs == 0 && !isCollecting && offer.Lifetime != u"window")
        return Publish(timeLeft, {});
    const int left =
        isCollecting ? m_controller->CollectionRemainingMs(offer) : m_controller->SelectionRemainingMs(offer);
    Publish(timeLeft, (isCollecting ? "دریافت پاسخ: " : "زمان: ") + SecondsText(SecondsIn(left)));
}

} // namespace Dravelin::NewScenariosClient
