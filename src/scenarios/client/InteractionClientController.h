#pragma once

#include "protocol/interaction/InteractionProjection.h"
#include "scenarios/client/InteractionFormDraft.h"

#include <QObject>
#include <QSet>

#include <functional>
#include <memory>

namespace Dravelin::NewScenariosClient {

/// A reply that the server has not settled yet.
struct InteractionPendingCommand {
    InteractionReply Reply;
    /// Sent again, it is the very same text.
    QString EncodedMessage;
    /// The server took it, but no state shows that yet.
    bool Accepted = false;
    /// The state it was decided on.
    qint64 SubmittedSequence = 0;
    /// It stays until its target is no longer offered.
    bool WaitForProposalRow = false;
};

/// One player's side of the games of newer scenarios. The server decides everything: this holds its last state, and the
/// replies that are under way. It knows no link; whoever has one passes on what comes and sends what SendRequested
/// gives out. Main thread only.
///
/// Replies survive a lost link. The first state after it, the snapshot, tells which are still of use, and those go out
/// again. Until it has come, nothing can be answered.
class InteractionClientController : public QObject {
    Q_OBJECT

public:
    static constexpr qsizetype MaxPending = 128;
    /// The OfferId of a reply that asks for a page. That of a moderator's command is the command's name.
    static inline const QString ResultPage = QStringLiteral("result.page");
    static inline const QString JournalPage = QStringLiteral("journal.page");
    static bool AsksForPage(const InteractionReply& reply) {
        return reply.OfferId == ResultPage || reply.OfferId == JournalPage;
    }

    /// Takes the text of one in-game command. The controller can send nothing without it.
    std::function<void(const QString& gameMessage)> SendRequested;

    void BeginConnection(int expectedScenarioId);
    void Disconnect();
    /// For a game that is over, on a link that stays. What still comes of it, such as a page, is passed over.
    void ForgetGame();
    /// Ends the connection, and forgets all games.
    void Reset();

    /// Whether the state was taken. One that is unreadable or of another scenario is told by ProtocolError.
    bool HandleState(QStringView encoded);
    bool HandleReceipt(QStringView encoded);

    /// None before the first state.
    std::shared_ptr<const InteractionProjection> Current() const { return m_current; }
    bool IsConnected() const { return m_isConnected; }
    bool CanInteract() const { return m_isConnected && !m_awaitsSnapshot && m_current; }
    const QList<InteractionPendingCommand>& PendingCommands() const { return m_pending; }
    const InteractionOffer* FindOffer(const QString& offerId) const;
    /// The moderator's commands, or none.
    const InteractionControls* Controls() const;
    bool IsOfferPending(const QString& offerId) const;

    /// The time left by now, 0 once it is over.
    int SelectionRemainingMs(const InteractionOffer& offer) const;
    int CollectionRemainingMs(const InteractionOffer& offer) const;
    int PublicRemainingMs() const;

    /// Lets what is shown or played once happen once in a game, and never when it lies before the snapshot.
    bool TryConsumeTransient(const QString& category, const QString& identity, qint64 sequence);

    // These ask or tell the server something. When they return false, nothing was sent, and `error` is the code of why.
    bool CanSubmitOffer(const QString& offerId, QString& error) const;
    bool TrySubmitOffer(const QString& offerId, const InteractionDecision& decision, QString& error);
    bool TrySubmitControl(const QString& control, std::optional<int> target, const std::optional<QString>& choice,
                          QString& error);
    bool RequestResultPage(int page, QString& error);
    bool RequestJournalPage(std::optional<qint64> beforeId, QString& error);

    bool Retry(const QUuid& commandId);

signals:
    void StateChanged(const InteractionProjection& state, bool gameChanged);
    /// After a lost link the room had no newer state: the last one still holds.
    void stateConfirmed(const InteractionProjection& state);
    void JournalPageReceived(const InteractionProjection& state);
    /// The answer to a reply of this game.
    void ReceiptReceived(const InteractionReceipt& receipt, const InteractionReply& reply);
    /// What is pending, or whether anything can be answered, may have changed. Follows each of these four as well.
    void PendingChanged();
    void ProtocolError(const QString& code);

private:
    using State = std::shared_ptr<const InteractionProjection>;

    bool AcceptJournalPage(const State& page);
    bool IsNewer(const InteractionProjection& state) const;
    void RetireGame();
    void FailClosed(const QString& code);

    bool IsCompatible(const InteractionPendingCommand& command) const;
    void Reconcile();
    void MoveToRecent(const std::function<bool(const InteractionPendingCommand&)>& isMeant);

    bool SendNew(InteractionReply reply, bool proposalRow, QString& error);
    bool Send(const QString& gameMessage);
    int Remaining(int milliseconds, bool isFrozen) const;

    State m_current;
    int m_scenario = 0;
    bool m_isConnected = false;
    bool m_awaitsSnapshot = true;
    qint64 m_lastSequence = 0;
    /// What has a sequence up to this one is history.
    qint64 m_restoredSequence = 0;
    qint64 m_receivedAt = 0;

    QList<InteractionPendingCommand> m_pending;
    /// Replies that were given up before their receipts came, oldest first.
    QList<InteractionPendingCommand> m_recent;
    QList<QUuid> m_retiredGames;
    QSet<QString> m_transientKeys;
};

} // namespace Dravelin::NewScenariosClient
