#pragma once

#include "competitions/lobby/RememberedOperation.h"
#include "core/Task.h"

namespace Dravelin::Competitions {

class PublicLobbyBridge;
struct PublicPrizeDraft;

/// A request that moves gems, with all that it takes to ask about it or to send it again.
struct PendingMoney {
    static constexpr auto Create = "create";
    static constexpr auto EditCommit = "edit-commit";
    static constexpr auto CancelPreparation = "cancel-preparation";

    QUuid RequestId;
    /// The budget that it is about.
    QUuid PreparationId;
    /// The room whose prizes are edited.
    QUuid RoomId;
    QString Operation;
    /// None for a creation, which is never sent again: it would hold the room's password.
    Json Body;

    RECORD(RequestId | Filled(), PreparationId | Filled(), RoomId,
           Operation | OneOf(Create, EditCommit, CancelPreparation), Body)

    std::string_view Contradiction() const {
        if (Operation != Create && !Body.is_object())
            return "has no body";
        return Operation == EditCommit && RoomId.isNull() ? "names no room" : "";
    }
};

/// The requests by which the budget of a competition is paid, changed or returned. One at a time: until the outcome of
/// the remembered one is known, also after a restart, every other fails with "Busy".
///
/// Each call gives the data of the server's answer, or throws a std::exception whose text is a code for the player.
class MoneyOperations {
public:
    explicit MoneyOperations(PublicLobbyBridge& bridge) : m_bridge(bridge) {}

    const std::optional<PendingMoney>& Pending() const { return m_pending.Get(); }
    /// Its record cannot be read, so nothing about it can be asked.
    bool HasUnreadablePending() const { return m_pending.IsUnreadable(); }
    bool HasPending() const { return m_pending.Exists(); }

    /// What other prizes for this room would cost. `snapshot` is the server's answer to "prizes".
    Task<Json> EditQuote(QUuid room, Json snapshot, PublicPrizeDraft draft);
    Task<Json> CommitEdit(QUuid room, QUuid preparation, Json snapshot, Json quoteId);
    /// Closes the room of this preparation, and gives its budget back.
    Task<Json> CancelLobby(QUuid preparation) { return Cancel(preparation, false); }
    /// Closes the room of the remembered creation, whose place the cancellation takes, and gives its budget back.
    Task<Json> CancelPendingCreation();

    /// Asks what became of the remembered operation, and forgets it once that is certain. The data tells it as "done".
    Task<Json> CheckPending();
    /// Sends the remembered operation again, under its id. A creation is only asked about.
    Task<Json> RetryPending();

    void Bind(int server, int user) { m_pending.Bind(server, user); }
    void Release() { m_pending.Release(); }
    void Remember(const PendingMoney& operation);
    void Forget(const QUuid& request);

private:
    Task<Json> Cancel(QUuid preparation, bool replacesCreation);
    /// Remembers the operation, sends it, and forgets it if the answer settles it.
    Task<Json> Carry(PendingMoney operation, bool isRetry = false);

    PublicLobbyBridge& m_bridge;
    RememberedOperation<PendingMoney> m_pending{"Zentar.PublicLobby.Pending.v1."};
};

} // namespace Dravelin::Competitions
