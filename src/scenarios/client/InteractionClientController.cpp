#include "scenarios/client/InteractionClientController.h"

#include "core/Time.h"
#include "protocol/interaction/InteractionCodec.h"
#include "protocol/messages/MessageGame.h"

namespace Dravelin::NewScenariosClient {
namespace {

constexpr qsizetype MaxRecent = 128;
constexpr qsizetype MaxRetiredGames = 16;
constexpr qsizetype MaxTransientKeys = 16'384;

bool IsControl(const QString& offerId) {
    return offerId.startsWith(u"control.");
}

qint64 Now() {
    return qint64(Time::Real() * 1000);
}

} // namespace

void InteractionClientController::BeginConnection(int expectedScenarioId) {
    if (m_scenario != 0 && m_scenario != expectedScenarioId)
        Reset();
    m_scenario = expectedScenarioId;
    m_isConnected = true;
    m_awaitsSnapshot = true;
    emit PendingChanged();
}

void InteractionClientController::Disconnect() {
    m_isConnected = false;
    m_awaitsSnapshot = true;
    emit PendingChanged();
}

void InteractionClientController::ForgetGame() {
    RetireGame();
    m_current.reset();
    emit PendingChanged();
}

void InteractionClientController::Reset() {
    m_current.reset();
    m_scenario = 0;
    m_lastSequence = 0;
    m_restoredSequence = 0;
    m_pending.clear();
    m_recent.clear();
    m_retiredGames.clear();
    m_transientKeys.clear();
    Disconnect();
}

void InteractionClientController::FailClosed(const QString& code) {
    m_awaitsSnapshot = true;
    emit PendingChanged();
    emit ProtocolError(code);
}

bool InteractionClientController::HandleState(QStringView encoded) {
    if (!m_isConnected)
        return false;
    State state;
    try {
        state = std::make_shared<InteractionProjection>(InteractionCodec::DecodeProjection(encoded));
    } catch (const JsonError&) {
        FailClosed("InvalidState");
        return false;
    }
    if (state->Scenario.Id != m_scenario) {
        FailClosed("WrongScenario");
        return false;
    }
    if (m_retiredGames.contains(state->GameInstanceId))
        return false;
    if (state->JournalPageOnly)
        return AcceptJournalPage(state);

    const bool isNewGame = !m_current || m_current->GameInstanceId != state->GameInstanceId;
    const bool isNews = isNewGame || IsNewer(*state);
    if (!isNews && !m_awaitsSnapshot)
        return false;
    const bool isSnapshot = std::exchange(m_awaitsSnapshot, false);
    if (isNewGame)
        RetireGame();
    if (isNews) {
        m_current = state;
        m_lastSequence = state->Sequence;
        m_receivedAt = Now();
    } else {
        state = m_current;
    }
    if (isSnapshot || isNewGame)
        m_restoredSequence = state->Sequence;
    Reconcile();

    if (isNews)
        emit StateChanged(*state, isNewGame);
    else
        emit stateConfirmed(*state);
    emit PendingChanged();
    if (isSnapshot)
        for (const InteractionPendingCommand& command : QList(m_pending))
            Retry(command.Reply.CommandId);
    return isNews;
}

bool InteractionClientController::IsNewer(const InteractionProjection& state) const {
    return state.Sequence > m_lastSequence && state.Revision >= m_current->Revision;
}

void InteractionClientController::RetireGame() {
    if (m_current)
        m_retiredGames += m_current->GameInstanceId;
    if (m_retiredGames.size() > MaxRetiredGames)
        m_retiredGames.removeFirst();
    m_pending.clear();
    m_recent.clear();
    m_transientKeys.clear();
}

bool InteractionClientController::AcceptJournalPage(const State& page) {
    const bool isExpected = CanInteract() && m_current->GameInstanceId == page->GameInstanceId && page->Journal;
    if (!isExpected || !IsNewer(*page))
        return false;
    m_lastSequence = page->Sequence;
    MoveToRecent([](const InteractionPendingCommand& command) { return command.Reply.OfferId == JournalPage; });
    emit JournalPageReceived(*page);
    emit PendingChanged();
    return true;
}

/// Drops what the new state has settled or outdated.
void InteractionClientController::Reconcile() {
    const auto isSettled = [&](const InteractionPendingCommand& command) {
        return command.Accepted && (!IsCompatible(command) ||
                                    (!command.WaitForProposalRow && command.SubmittedSequence < m_current->Sequence));
    };
    m_pending.removeIf(isSettled);
    MoveToRecent([&](const InteractionPendingCommand& command) { return !IsCompatible(command); });
}

void InteractionClientController::MoveToRecent(const std::function<bool(const InteractionPendingCommand&)>& isMeant) {
    std::ranges::copy_if(m_pending, std::back_inserter(m_recent), isMeant);
    m_pending.removeIf(isMeant);
    if (m_recent.size() > MaxRecent)
        m_recent.remove(0, m_recent.size() - MaxRecent);
}

/// Whether what the reply answers is still there as it was.
bool InteractionClientController::IsCompatible(const InteractionPendingCommand& command) const {
    const InteractionReply& reply = command.Reply;
    if (reply.OfferId == ResultPage)
        return m_current->Result.has_value();
    if (reply.OfferId == JournalPage)
        return m_current->Journal.has_value();
    if (m_current->PublicState.Finished)
        return false;
    if (IsControl(reply.OfferId)) {
        const InteractionControls* controls = Controls();
        return controls && controls->Id == reply.WindowId && controls->Revision == reply.OfferRevision &&
               controls->Commands.contains(reply.OfferId);
    }
    const InteractionOffer* offer = FindOffer(reply.OfferId);
    return offer && offer->WindowId == reply.WindowId && offer->Revision == reply.OfferRevision &&
           !(command.WaitForProposalRow && reply.Target && !offer->AllowedTargets.contains(*reply.Target));
}

bool InteractionClientController::HandleReceipt(QStringView encoded) {
    if (!m_isConnected)
        return false;
    InteractionReceipt receipt;
    try {
        receipt = InteractionCodec::DecodeReceipt(encoded);
    } catch (const JsonError&) {
        FailClosed("InvalidReceipt");
        return false;
    }
    const auto isMeant = [&](const InteractionPendingCommand& command) {
        return command.Reply.CommandId == receipt.CommandId;
    };
    const auto recent = std::ranges::find_if(m_recent, isMeant);
    const auto command = std::ranges::find_if(m_pending, isMeant);
    InteractionReply reply;
    if (command != m_pending.end()) {
        reply = command->Reply;
        const bool showsInState = !IsControl(reply.OfferId) && !AsksForPage(reply);
        const bool isShown = !command->WaitForProposalRow && command->SubmittedSequence < m_current->Sequence;
        if (receipt.Accepted && showsInState && !isShown)
            command->Accepted = true;
        else
            m_pending.erase(command);
    } else if (recent != m_recent.end()) {
        reply = m_recent.takeAt(recent - m_recent.begin()).Reply;
    } else {
        return false;
    }
    emit ReceiptReceived(receipt, reply);
    emit PendingChanged();
    return true;
}

bool InteractionClientController::SendNew(InteractionReply reply, bool proposalRow, QString& error) {
    error = m_pending.size() >= MaxPending ? "PendingCapacity" : !SendRequested ? "TransportUnavailable" : "";
    if (!error.isEmpty())
        return false;
    reply.GameInstanceId = m_current->GameInstanceId;
    reply.CommandId = QUuid::createUuid();
    const QString encoded = InteractionCodec::Encode(reply, InteractionCodec::MaximumReplyBytes);
    const QString message = MessageGame::Create(MessageGameType::InteractionReply, encoded);
    m_pending += {.Reply = reply,
                  .EncodedMessage = message,
                  .SubmittedSequence = m_current->Sequence,
                  .WaitForProposalRow = proposalRow};
    emit PendingChanged();
    Send(message);
    return true;
}

bool InteractionClientController::Send(const QString& gameMessage) {
    try {
        SendRequested(gameMessage);
        return true;
    } catch (const std::exception&) {
        emit ProtocolError("TransportSendFailed");
        return false;
    }
}

bool InteractionClientController::Retry(const QUuid& commandId) {
    const auto isMeant = [&](const InteractionPendingCommand& command) {
        return command.Reply.CommandId == commandId && !command.Accepted;
    };
    const auto command = std::ranges::find_if(m_pending, isMeant);
    return CanInteract() && SendRequested && command != m_pending.end() && IsCompatible(*command) &&
           Send(QString(command->EncodedMessage));
}

const InteractionControls* InteractionClientController::Controls() const {
    const bool areOffered = m_current && m_current->Private && m_current->Private->Domain.Controls;
    return areOffered ? &*m_current->Private->Domain.Controls : nullptr;
}

const InteractionOffer* InteractionClientController::FindOffer(const QString& offerId) const {
    if (!m_current || !m_current->Private)
        return nullptr;
    const QList<InteractionOffer>& offers = m_current->Private->Domain.Offers;
    const auto offer = std::ranges::find(offers, offerId, &InteractionOffer::Id);
    return offer != offers.end() ? &*offer : nullptr;
}

bool InteractionClientController::IsOfferPending(const QString& offerId) const {
    return std::ranges::any_of(
        m_pending, [&](const InteractionPendingCommand& command) { return command.Reply.OfferId == offerId; });
}

int InteractionClientController::Remaining(int milliseconds, bool isFrozen) const {
    return isFrozen ? milliseconds : int(std::max<qint64>(0, milliseconds - (Now() - m_receivedAt)));
}

int InteractionClientController::SelectionRemainingMs(const InteractionOffer& offer) const {
    return m_current ? Remaining(offer.SelectionRemainingMs, m_current->PublicState.Paused) : 0;
}

int InteractionClientController::CollectionRemainingMs(const InteractionOffer& offer) const {
    return m_current ? Remaining(offer.CollectionRemainingMs, m_current->PublicState.Paused) : 0;
}

int InteractionClientController::PublicRemainingMs() const {
    if (!m_current)
        return 0;
    const InteractionPublicState& table = m_current->PublicState;
    return Remaining(table.RemainingMs, table.TimerMode ? table.TimerMode == PhaseClock::Frozen : table.Paused);
}

bool InteractionClientController::TryConsumeTransient(const QString& category, const QString& identity,
                                                      qint64 sequence) {
    const bool isKnown =
        CanInteract() && !category.isEmpty() && !identity.isEmpty() && sequence >= 1 && sequence <= m_current->Sequence;
    const QString key = category + '\n' + identity;
    if (!isKnown || m_transientKeys.size() >= MaxTransientKeys || m_transientKeys.contains(key))
        return false;
    m_transientKeys.insert(key);
    return sequence > m_restoredSequence;
}

} // namespace Dravelin::NewScenariosClient
