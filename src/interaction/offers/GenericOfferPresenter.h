#pragma once

#include "engine/scene/Component.h"
#include "scenarios/client/InteractionClientController.h"

#include <set>

Q_MOC_INCLUDE("interaction/offers/GenericDecisionPanel.h")
Q_MOC_INCLUDE("interaction/offers/ZiveProposalPanel.h")

namespace Dravelin::NewScenariosClient {

class GenericAbilityView;
class GenericDecisionPanel;
class ZiveProposalPanel;

/// Shows what the room offers to the player, and takes the player's decision: a token in a tray of the board for each
/// offer, and a panel where a decision needs one. The offers of the classic buttons (`IsFixedOffer`) get no token.
class GenericOfferPresenter : public Component {
    Q_OBJECT
    REFERENCE(Dravelin::NewScenariosClient::GenericDecisionPanel, panel)
    REFERENCE(Dravelin::NewScenariosClient::ZiveProposalPanel, proposal)
    TEMPLATE(templateAbility)

public:
    void Initialize(InteractionClientController& state);
    void Refresh();
    /// Opens the decision about an offer. False when it cannot be made.
    bool Activate(const QString& offerId, std::optional<int> initialTarget);
    /// Closes what is open, and sends nothing.
    void ClearLocalInput();

signals:
    void SubmissionRejected(const QString& code);

protected:
    void OnDestroyed() override;

private:
    bool CanSubmit(const InteractionOffer& offer) const;
    bool IsExternal(const InteractionOffer& offer) const;
    void RefreshTokens(const QList<InteractionOffer>& offers);
    void ShowPanel(const InteractionOffer& offer, std::optional<int> target);
    void OpenNextDecision();
    bool Submit(const InteractionFormDraft& draft);

    QPointer<InteractionClientController> m_controller;
    QMap<QString, QPointer<GenericAbilityView>> m_views;
    /// What the player has seen a panel for.
    std::set<InteractionOffer::DecisionKey> m_shownDecisions;
    /// No next decision opens meanwhile.
    bool m_refreshing = false;
};

} // namespace Dravelin::NewScenariosClient
