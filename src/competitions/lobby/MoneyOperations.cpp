#include "competitions/lobby/MoneyOperations.h"

#include "api/GemTurn.h"
#include "competitions/lobby/PublicLobbyBridge.h"
#include "competitions/prizes/PublicPrizeDraft.h"
#include "net/NetworkManager.h"

namespace Dravelin::Competitions {

namespace {

struct PreparationState {
    std::optional<QString> currentState;
    RECORD(currentState)

    /// The budget is with the player again, or was never taken.
    bool IsReturned() const { return currentState == "Refunded" || currentState == "Abandoned"; }
};

struct Preparation {
    std::optional<PreparationState> state;
    bool reservationRejected = false;
    bool retired = false;
    bool hasReservationAttempt = false;
    RECORD(state, reservationRejected | OrDefault(), retired | OrDefault(), hasReservationAttempt | OrDefault())

    bool HasMadeRoom(const PendingMoney& operation) const {
        return operation.Operation == PendingMoney::Create && state && state->currentState == "RoomReady";
    }
    bool Settles(const PendingMoney& operation) const {
        return reservationRejected || (state && state->IsReturned()) || (retired && !hasReservationAttempt) ||
               HasMadeRoom(operation);
    }
};

struct Receipt {
    bool found = false;
    bool accepted = false;
    RECORD(found | OrDefault(), accepted | OrDefault())

    /// A refused cancellation is final; an accepted one waits for the refund.
    bool Settles(const PendingMoney& operation) const {
        return found && (operation.Operation == PendingMoney::EditCommit || !accepted);
    }
};

/// The versions that the player has seen, so that the server refuses a change of anything newer.
Json Versions(const Json& snapshot) {
    return {{"expectedStateVersion", snapshot.at("stateVersion")},
            {"contextVersion", snapshot.at("contextVersion")},
            {"prizeVersion", snapshot.at("prizeVersion")}};
}

[[noreturn]] void Fail(const char* code) {
    throw std::runtime_error(code);
}

} // namespace

Task<Json> MoneyOperations::EditQuote(QUuid room, Json snapshot, PublicPrizeDraft draft) {
    Json body = Versions(snapshot);
    body["prizes"] = draft.Body(true);
    co_return co_await m_bridge.Client.Ask("edit-quote", std::move(body), room);
}

Task<Json> MoneyOperations::CommitEdit(QUuid room, QUuid preparation, Json snapshot, Json quoteId) {
    const Scope work = m_bridge.Work();
    const GemTurn turn = co_await work(NextGemTurn());
    if (HasPending())
        Fail("Busy");
    Json body = Versions(snapshot);
    body["quoteId"] = std::move(quoteId);
    co_return co_await Carry({.RequestId = QUuid::createUuid(),
                              .PreparationId = preparation,
                              .RoomId = room,
                              .Operation = PendingMoney::EditCommit,
                              .Body = std::move(body)});
}

Task<Json> MoneyOperations::CancelPendingCreation() {
    if (!Pending() || Pending()->Operation != PendingMoney::Create)
        Fail("InvalidRequest");
    return Cancel(Pending()->PreparationId, true);
}

Task<Json> MoneyOperations::Cancel(QUuid preparation, bool replacesCreation) {
    const Scope work = m_bridge.Work();
    const GemTurn turn = co_await work(NextGemTurn());
    const bool replaces = replacesCreation && Pending() && Pending()->Operation == PendingMoney::Create &&
                          Pending()->PreparationId == preparation;
    if (HasPending() && !replaces)
        Fail("Busy");
    co_return co_await Carry({.RequestId = QUuid::createUuid(),
                              .PreparationId = preparation,
                              .Operation = PendingMoney::CancelPreparation,
                              .Body = {{"preparationId", ToJson(preparation)}}});
}

Task<Json> MoneyOperations::Carry(PendingMoney operation, bool isRetry) {
    const Scope work = m_bridge.Work();
    if (!isRetry)
        Remember(operation);
    // Whatever becomes of the answer.
    const auto end = work.AtEnd(PublicLobbyBridge::RefreshBalance);
    const auto room = operation.RoomId.isNull() ? std::nullopt : std::optional(operation.RoomId);
    Json data = co_await work(m_bridge.Client.Ask(operation.Operation, operation.Body, room, operation.RequestId));
    if (operation.Operation == PendingMoney::EditCommit || FromJson<PreparationState>(data, {}).IsReturned())
        Forget(operation.RequestId);
    co_return data;
}

Task<Json> MoneyOperations::CheckPending() {
    if (HasUnreadablePending())
        Fail("PendingStateUnreadable");
    if (!Pending())
        co_return Json{{"done", true}};
    const Scope work = m_bridge.Work();
    const PendingMoney operation = *Pending();
    const PublicLobbyClient& client = m_bridge.Client;
    const Json preparation = ToJson(operation.PreparationId);
    Json data = co_await work(client.Ask("preparation", {{"preparationId", preparation}}));
    const auto budget = FromJson<Preparation>(data, {});
    bool isDone = budget.Settles(operation);
    if (!isDone && operation.Operation != PendingMoney::Create) {
        const Json question{{"preparationId", preparation}, {"operationId", ToJson(operation.RequestId)}};
        data["operation"] = co_await work(client.Ask("operation", question));
        isDone = FromJson<Receipt>(data["operation"], {}).Settles(operation);
    }
    if (!m_pending.Is(operation.RequestId))
        Fail("SessionChanged");
    data["done"] = isDone;
    if (isDone) {
        Forget(operation.RequestId);
        m_bridge.RefreshBalance();
        if (budget.HasMadeRoom(operation))
            emit NetworkManager::instance->lobbyEvents->roomCreated();
    }
    co_return data;
}

Task<Json> MoneyOperations::RetryPending() {
    if (HasUnreadablePending() || !Pending() || Pending()->Operation == PendingMoney::Create)
        co_return co_await CheckPending();
    const Scope work = m_bridge.Work();
    const PendingMoney operation = *Pending();
    const GemTurn turn = co_await work(NextGemTurn());
    if (!m_pending.Is(operation.RequestId))
        Fail("SessionChanged");
    co_return co_await Carry(operation, true);
}

void MoneyOperations::Remember(const PendingMoney& operation) {
    m_pending.Remember(operation);
    m_bridge.RefreshKind();
}

void MoneyOperations::Forget(const QUuid& request) {
    m_pending.Forget(request);
    m_bridge.RefreshKind();
}

} // namespace Dravelin::Competitions
