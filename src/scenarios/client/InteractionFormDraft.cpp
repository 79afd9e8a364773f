#include "scenarios/client/InteractionFormDraft.h"

namespace Dravelin::NewScenariosClient {
namespace {

QList<InteractionField> FieldsOf(const InteractionOffer& offer) {
    const bool isRequired = offer.MinimumSelections > 0;
    switch (offer.Mode) {
    case OfferMode::Action: break;
    case OfferMode::Player:
        return {{.Label = offer.Header, .Required = isRequired, .AllowedTargets = offer.AllowedTargets}};
    case OfferMode::Choice:
        return {{.Id = FieldId::Choice,
                 .Kind = FieldKind::Choice,
                 .Label = offer.Header,
                 .Required = isRequired,
                 .Options = offer.Options}};
    case OfferMode::Form: return offer.FormFields;
    }
    return {};
}

} // namespace

std::optional<int> InteractionDecision::Seat(FieldId id) const {
    switch (id) {
    case FieldId::Target: return Target;
    case FieldId::Origin: return Origin;
    case FieldId::Choice: break;
    }
    return std::nullopt;
}

void InteractionFormDraft::Rebind(const InteractionOffer& offer, bool preserve) {
    const bool isSame = offer.Key() == m_offer.Key();
    m_offer = offer;
    m_fields = FieldsOf(offer);
    if (preserve && isSame)
        PruneInvalidSelections();
    else
        Clear();
}

const InteractionField* InteractionFormDraft::Find(FieldId id) const {
    const auto field = std::ranges::find(m_fields, id, &InteractionField::Id);
    return field != m_fields.end() ? &*field : nullptr;
}

bool InteractionFormDraft::IsPlayerAllowed(FieldId id, int seat) const {
    const InteractionField* field = Find(id);
    return field && field->Kind == FieldKind::Player && field->AllowedTargets.contains(seat) &&
           !(field->DifferentFromField && m_decision.Seat(*field->DifferentFromField) == seat);
}

bool InteractionFormDraft::SetPlayer(FieldId id, int seat) {
    if (!IsPlayerAllowed(id, seat))
        return false;
    SeatOf(id) = seat;
    for (const InteractionField& field : m_fields)
        if (field.DifferentFromField == id && m_decision.Seat(field.Id) == seat)
            ClearField(field.Id);
    return true;
}

bool InteractionFormDraft::SetChoice(const QString& optionId) {
    const InteractionField* field = Find(FieldId::Choice);
    if (!field || !HasOption(field->Options, optionId))
        return false;
    m_decision.Choice = optionId;
    return true;
}

void InteractionFormDraft::ClearField(FieldId id) {
    if (id == FieldId::Choice)
        m_decision.Choice.reset();
    else
        SeatOf(id).reset();
}

void InteractionFormDraft::PruneInvalidSelections() {
    const InteractionDecision before = std::exchange(m_decision, {});
    for (const FieldId id : {FieldId::Target, FieldId::Origin})
        if (const auto seat = before.Seat(id))
            SetPlayer(id, *seat);
    if (before.Choice)
        SetChoice(*before.Choice);
}

bool InteractionFormDraft::IsComplete() const {
    const auto isAnswered = [&](const InteractionField& field) {
        return !field.Required || m_decision.Seat(field.Id) || (field.Id == FieldId::Choice && m_decision.Choice);
    };
    return m_offer.Mode == OfferMode::Action || (!m_fields.isEmpty() && std::ranges::all_of(m_fields, isAnswered));
}

} // namespace Dravelin::NewScenariosClient
