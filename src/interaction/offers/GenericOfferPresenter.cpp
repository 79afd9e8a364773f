#include "interaction/offers/GenericOfferPresenter.h"

#include "game/board/GamePlayManager.h"
#include "game/board/TableSight.h"
#include "interaction/bridge/FixedOffers.h"
#include "interaction/offers/GenericAbilityView.h"
#include "interaction/offers/GenericDecisionPanel.h"
#include "interaction/offers/ZiveProposalPanel.h"

#include <QScopedValueRollback>

namespace Dravelin::NewScenariosClient {
namespace {

QQuickItem* TrayFor(const InteractionOffer& offer) {
    const GamePlayManager& board = *GamePlayManager::instance;
    const bool isOfTheDay = offer.AbilityId == u"namayande.rebel" || offer.Lifetime.startsWith(u"day");
    return isOfTheDay ? board.parentActionDay : board.parentAction;
}

} // namespace

QML_COMPONENT(GenericOfferPresenter)

void GenericOfferPresenter::Initialize(InteractionClientController& state) {
    m_controller = &state;
    panel->Initialize(state, [this](const InteractionFormDraft& draft) { return Submit(draft); });
    proposal->Initialize(state);
    connect(panel, &GenericDecisionPanel::Closed, this, &GenericOfferPresenter::OpenNextDecision);
    connect(proposal, &ZiveProposalPanel::rejected, this, &GenericOfferPresenter::SubmissionRejected);

    connect(&state, &InteractionClientController::StateChanged, this,
            [this](const InteractionProjection&, bool gameChanged) {
                if (!gameChanged)
                    return;
                m_shownDecisions.clear();
                ClearLocalInput();
            });
    connect(&state, &InteractionClientController::ReceiptReceived, this,
            [this](const InteractionReceipt& receipt, const InteractionReply& reply) {
                // The pages of the results are asked for without the player.
                if (!receipt.Accepted && reply.OfferId != InteractionClientController::ResultPage)
                    emit SubmissionRejected(receipt.Code);
            });
    // Follows both of them.
    connect(&state, &InteractionClientController::PendingChanged, this, &GenericOfferPresenter::Refresh);
    Refresh();
}

void GenericOfferPresenter::OnDestroyed() {
    for (const GenericAbilityView* view : std::as_const(m_views))
        if (view)
            destroy(view->element());
}

void GenericOfferPresenter::Refresh() {
    if (!m_controller)
        return;
    {
        const QScopedValueRollback refreshing(m_refreshing, true);
        proposal->Refresh();
        const auto state = m_controller->CanInteract() ? m_controller->Current() : nullptr;
        if (!state)
            m_shownDecisions.clear();
        RefreshTokens(state && state->Private ? state->Private->Domain.Offers : QList<InteractionOffer>());

        if (const InteractionOffer* shown = panel->Offer()) {
            if (const InteractionOffer* now = state ? m_controller->FindOffer(shown->Id) : nullptr) {
                m_shownDecisions.insert(now->Key());
                panel->Rebind(*now);
            } else {
                panel->Close();
            }
        }
    }
    OpenNextDecision();
}

/// Something else than a token and the panel answers it.
bool GenericOfferPresenter::IsExternal(const InteractionOffer& offer) const {
    return proposal->Takes(offer) || IsFixedOffer(offer);
}

void GenericOfferPresenter::RefreshTokens(const QList<InteractionOffer>& offers) {
    QMap<QString, QPointer<GenericAbilityView>> former = std::exchange(m_views, {});
    for (const InteractionOffer& offer : offers) {
        if (IsExternal(offer))
            continue;
        QPointer<GenericAbilityView>& view = m_views[offer.Id];
        view = former.take(offer.Id);
        if (view) {
            view->SetHomeParent(TrayFor(offer));
        } else {
            view = componentOf<GenericAbilityView>(instantiate(templateAbility, TrayFor(offer)));
            connect(view, &GenericAbilityView::activated, this,
                    [this, id = offer.Id](std::optional<int> seat) { Activate(id, seat); });
            if (GamePlayManager::instance->IsNight())
                TableSight::instance->Call();
        }
        view->Bind(offer, CanSubmit(offer));
    }
    for (const GenericAbilityView* view : std::as_const(former))
        if (view)
            destroy(view->element());
}

bool GenericOfferPresenter::CanSubmit(const InteractionOffer& offer) const {
    QString refusal;
    return m_controller->CanSubmitOffer(offer.Id, refusal);
}

bool GenericOfferPresenter::Activate(const QString& offerId, std::optional<int> initialTarget) {
    const InteractionOffer* found = m_controller ? m_controller->FindOffer(offerId) : nullptr;
    if (!found || proposal->Takes(*found) || !CanSubmit(*found))
        return false;
    const InteractionOffer offer = *found;
    InteractionFormDraft draft(offer);
    if (initialTarget && !draft.SetPlayer(FieldId::Target, *initialTarget))
        return true;
    const bool isDecided = !offer.Confirmation && (offer.Mode == OfferMode::Action || initialTarget);
    if (isDecided && draft.IsComplete())
        Submit(draft);
    else
        ShowPanel(offer, initialTarget);
    return true;
}

void GenericOfferPresenter::ShowPanel(const InteractionOffer& offer, std::optional<int> target) {
    m_shownDecisions.insert(offer.Key());
    panel->Show(offer, target);
}

/// A decision opens by itself once. When the player closes it, it waits behind its token, and the next one opens.
void GenericOfferPresenter::OpenNextDecision() {
    const auto state = m_controller && m_controller->CanInteract() ? m_controller->Current() : nullptr;
    if (m_refreshing || !state || !state->Private || panel->Offer())
        return;
    for (const InteractionOffer& offer : state->Private->Domain.Offers) {
        const bool opensItself = offer.Trigger == OfferTrigger::Click && offer.Mode != OfferMode::Action &&
                                 offer.AbilityId != u"zive.trade" && !IsExternal(offer);
        if (opensItself && !m_shownDecisions.contains(offer.Key()) && CanSubmit(offer))
            return ShowPanel(offer, std::nullopt);
    }
}

bool GenericOfferPresenter::Submit(const InteractionFormDraft& draft) {
    QString refusal;
    if (m_controller->TrySubmitOffer(draft.Offer().Id, draft.Decision(), refusal))
        return true;
    emit SubmissionRejected(refusal);
    return false;
}

void GenericOfferPresenter::ClearLocalInput() {
    const QScopedValueRollback refreshing(m_refreshing, true);
    panel->Close();
    proposal->Close();
}

} // namespace Dravelin::NewScenariosClient
