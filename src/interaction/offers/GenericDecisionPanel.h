#pragma once

#include "engine/scene/Component.h"
#include "scenarios/client/InteractionClientController.h"

namespace Dravelin::NewScenariosClient {

/// The panel in which a player answers one offer.
class GenericDecisionPanel : public Component {
    Q_OBJECT
    SHOWN_VALUE(QString, header, {})
    SHOWN_VALUE(QString, body, {})
    SHOWN_VALUE(QString, timeLeft, {})
    /// What the offer asks for. Each has an `id`, a `caption`, the number of options that share a line, the id of the
    /// field that it must differ from, and its `options` with `value`, `text` and `imageId`.
    SHOWN_VALUE(QVariantList, fields, {})
    /// The value chosen in each field, by the field's id.
    SHOWN_VALUE(QVariantList, chosen, {})
    SHOWN_VALUE(bool, canAct, false)
    SHOWN_VALUE(bool, hasConfirm, false)
    SHOWN_VALUE(bool, canConfirm, false)
    /// The seat that the offer's token was dropped on. It cannot be changed here.
    SHOWN_VALUE(int, droppedTarget, -1)

public:
    /// Takes the answer. False keeps the panel open.
    using Submitter = std::function<bool(const InteractionFormDraft& draft)>;

    void Initialize(InteractionClientController& state, Submitter submit);
    void Show(const InteractionOffer& offer, std::optional<int> target);
    /// Takes the offer as it stands now. Nothing while the panel is closed.
    void Rebind(const InteractionOffer& offer);
    Q_INVOKABLE void Choose(int field, const QVariant& value);
    Q_INVOKABLE void Submit();
    Q_INVOKABLE void Close();

    /// The offer that it is open for.
    const InteractionOffer* Offer() const { return m_draft ? &m_draft->Offer() : nullptr; }

signals:
    void Closed();

protected:
    void OnFrame() override { UpdateTimer(); }

private:
    void RefreshInteraction();
    void UpdateTimer();

    QPointer<InteractionClientController> m_controller;
    Submitter m_submit;
    std::optional<InteractionFormDraft> m_draft;
};

} // namespace Dravelin::NewScenariosClient
