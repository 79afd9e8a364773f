#pragma once

#include "protocol/interaction/InteractionOffer.h"

namespace Dravelin::NewScenariosClient {

/// What a reply carries, in part or in whole.
struct InteractionDecision {
    std::optional<int> Target;
    std::optional<int> Origin;
    std::optional<QString> Choice;

    std::optional<int> Seat(FieldId id) const;
    bool operator==(const InteractionDecision&) const = default;
};

/// A player's answer to one offer while it is being made. It never holds what the offer does not allow.
class InteractionFormDraft {
public:
    explicit InteractionFormDraft(const InteractionOffer& offer) { Rebind(offer, false); }

    /// Takes the offer as it stands now. Selections are kept, where still allowed, only if it is the same revision of
    /// the same offer in the same window.
    void Rebind(const InteractionOffer& offer, bool preserve);

    const InteractionOffer& Offer() const { return m_offer; }
    const InteractionDecision& Decision() const { return m_decision; }
    /// What the offer asks for. One for a seat or a choice has a single field, under the offer's own header.
    const QList<InteractionField>& Fields() const { return m_fields; }
    const InteractionField* Find(FieldId id) const;

    bool IsPlayerAllowed(FieldId id, int seat) const;
    /// Clears the same seat in a field that must differ from this one.
    bool SetPlayer(FieldId id, int seat);
    bool SetChoice(const QString& optionId);
    void ClearField(FieldId id);
    void Clear() { m_decision = {}; }

    bool IsComplete() const;

private:
    std::optional<int>& SeatOf(FieldId id) { return id == FieldId::Target ? m_decision.Target : m_decision.Origin; }
    void PruneInvalidSelections();

    InteractionOffer m_offer;
    QList<InteractionField> m_fields;
    InteractionDecision m_decision;
};

} // namespace Dravelin::NewScenariosClient
