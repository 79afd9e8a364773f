#include "scenarios/client/InteractionClientController.h"

namespace Dravelin::NewScenariosClient {
namespace {

const char* RefusalOfForm(const InteractionOffer& offer, const InteractionDecision& decision) {
    if (offer.FormFields.isEmpty())
        return "UnsupportedForm";
    for (const InteractionField& field : offer.FormFields) {
        if (field.Kind == FieldKind::Choice) {
            if (decision.Choice ? !HasOption(field.Options, *decision.Choice) : field.Required)
                return "InvalidChoice";
            continue;
        }
        const std::optional<int> seat = decision.Seat(field.Id);
        const bool isAllowed = seat
                                   ? field.AllowedTargets.contains(*seat) &&
                                         !(field.DifferentFromField && decision.Seat(*field.DifferentFromField) == seat)
                                   : !field.Required;
        if (!isAllowed)
            return "ForbiddenTarget";
    }
    const bool isAskedFor = (!decision.Target || offer.Find(FieldId::Target)) &&
                            (!decision.Origin || offer.Find(FieldId::Origin)) &&
                            (!decision.Choice || offer.Find(FieldId::Choice));
    return isAskedFor ? "" : "UnexpectedInput";
}

/// Why the offer cannot be answered like this, or nothing.
const char* RefusalOf(const InteractionOffer& offer, const InteractionDecision& decision) {
    switch (offer.Mode) {
    case OfferMode::Action: return decision == InteractionDecision() ? "" : "UnexpectedInput";
    case OfferMode::Player: {
        const bool isAllowed = decision.Target && offer.AllowedTargets.contains(*decision.Target);
        return isAllowed && !decision.Origin && !decision.Choice ? "" : "ForbiddenTarget";
    }
    case OfferMode::Choice: {
        const bool isOption = decision.Choice && HasOption(offer.Options, *decision.Choice);
        return isOption && !decision.Target && !decision.Origin ? "" : "InvalidChoice";
    }
    case OfferMode::Form: break;
    }
    return RefusalOfForm(offer, decision);
}

} // namespace

bool InteractionClientController::CanSubmitOffer(const QString& offerId, QString& error) const {
    const InteractionOffer* offer = FindOffer(offerId);
    error = !CanInteract()                        ? "AwaitingSnapshot"
            : m_current->PublicState.Finished     ? "GameFinished"
            : m_current->PublicState.Paused       ? "GamePaused"
            : !offer || offer->RemainingUses == 0 ? "StaleOffer"
            : IsOfferPending(offerId)             ? "PendingReply"
                                                  : "";
    return error.isEmpty();
}

bool InteractionClientController::TrySubmitOffer(const QString& offerId, const InteractionDecision& decision,
                                                 QString& error) {
    if (!CanSubmitOffer(offerId, error))
        return false;
    const InteractionOffer& offer = *FindOffer(offerId);
    error = RefusalOf(offer, decision);
    const bool isProposal = m_current->Scenario.Id == GameMode::Zive && offer.AbilityId.startsWith(u"zive.proposal-");
    return error.isEmpty() && SendNew({.OfferId = offer.Id,
                                       .OfferRevision = offer.Revision,
                                       .WindowId = offer.WindowId,
                                       .Target = decision.Target,
                                       .Origin = decision.Origin,
                                       .Choice = decision.Choice},
                                      isProposal, error);
}

bool InteractionClientController::TrySubmitControl(const QString& control, std::optional<int> target,
                                                   const std::optional<QString>& choice, QString& error) {
    const auto isWellFormed = [&] {
        if (control == ControlCommand::Pause)
            return !target && (choice == u"yes" || choice == u"no");
        if (control == ControlCommand::Skip)
            return !target && !choice;
        const auto& players = m_current->PublicState.Players;
        return target && !choice &&
               std::ranges::find(players, *target, &InteractionPublicPlayer::Seat) != players.end();
    };
    const InteractionControls* controls = Controls();
    error = !CanInteract() || m_current->PublicState.Finished    ? "AwaitingSnapshot"
            : !controls || !controls->Commands.contains(control) ? "ControlNotOffered"
            : IsOfferPending(control)                            ? "PendingReply"
            : !isWellFormed()                                    ? "InvalidControl"
                                                                 : "";
    return error.isEmpty() && SendNew({.OfferId = control,
                                       .OfferRevision = controls->Revision,
                                       .WindowId = controls->Id,
                                       .Target = target,
                                       .Choice = choice},
                                      false, error);
}

bool InteractionClientController::RequestResultPage(int page, QString& error) {
    const bool isThere = CanInteract() && m_current->Result && page >= 0 && page < m_current->Result->PageCount;
    error = !isThere ? "InvalidResultPage" : IsOfferPending(ResultPage) ? "PendingReply" : "";
    return error.isEmpty() && SendNew({.OfferId = ResultPage, .Choice = QString::number(page)}, false, error);
}

bool InteractionClientController::RequestJournalPage(std::optional<qint64> beforeId, QString& error) {
    const bool isThere = CanInteract() && m_current->Journal && beforeId.value_or(1) >= 1;
    error = !isThere ? "InvalidJournalPage" : IsOfferPending(JournalPage) ? "PendingReply" : "";
    const auto choice = beforeId ? std::optional(QString::number(*beforeId)) : std::nullopt;
    return error.isEmpty() && SendNew({.OfferId = JournalPage, .Choice = choice}, false, error);
}

} // namespace Dravelin::NewScenariosClient
