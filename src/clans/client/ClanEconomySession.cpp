#include "clans/client/ClanEconomySession.h"

#include <QScopeGuard>

namespace Dravelin::Clans {

namespace {

/// The server knows the id already, but with other values: it may have carried out the operation.
constexpr auto IdConflict = "OPERATION_ID_CONFLICT";

bool IsCertainRefusal(const ApiError& error) {
    return error.HttpStatus >= 400 && error.HttpStatus < 500 && !error.OperationMayHaveCompleted &&
           error.Message != IdConflict;
}

ApiError IsBusyError() {
    return {ApiErrorKind::Busy, "CLAN_BUSY"};
}

} // namespace

ClanEconomySession::ClanEconomySession(ClanClient client, ClanOperationJournal journal, int actor)
    : m_client(std::move(client)), m_journal(std::move(journal)), m_actor(actor), m_pending(m_journal.Read()) {
    if (m_pending)
        m_pending->Validate(actor);
}

Task<ApiResult<Json>> ClanEconomySession::Confirm(ClanOperationKind kind, int clan, int user, qint64 value,
                                                  CancellationToken ct) {
    const auto self = shared_from_this();
    if (m_isBusy)
        co_return IsBusyError();
    const bool isRetry = m_pending.has_value();
    const ClanOperation operation =
        m_pending.value_or(ClanOperation{QUuid::createUuid(), kind, m_actor, clan, user, value});
    if (operation.Kind != kind || operation.ClanId != clan || operation.UserId != user || operation.Value != value)
        co_return ApiError(ApiErrorKind::Rejected, "CLAN_OPERATION_UNRESOLVED");
    if (!isRetry && !m_journal.Write(operation))
        co_return ApiError(ApiErrorKind::InvalidRequest, CannotWrite);

    m_pending = operation;
    m_isBusy = true;
    m_isRepeatRefused = m_isUnknown = false;
    const auto end = qScopeGuard([this] { m_isBusy = false; });
    const ApiResult<Json> result = co_await m_client.Operation(operation, m_actor, ct);
    const bool isRefused = result.IsFailure() && IsCertainRefusal(result.Error());
    // The first attempt may have been carried out even though a second one is refused.
    m_isRepeatRefused = isRetry && isRefused;
    if (result.IsSuccess() || (!isRetry && isRefused))
        Settle(operation);
    co_return result;
}

Task<ApiResult<Json>> ClanEconomySession::Recover(CancellationToken ct) {
    const auto self = shared_from_this();
    if (m_isBusy)
        co_return IsBusyError();
    if (!m_pending)
        co_return ApiError(ApiErrorKind::InvalidRequest, "NO_PENDING_OPERATION");

    const ClanOperation operation = *m_pending;
    m_isBusy = true;
    const auto end = qScopeGuard([this] { m_isBusy = false; });
    const ApiResult<Json> receipt = co_await m_client.Receipt(operation, m_actor, ct);
    m_isUnknown = receipt.IsFailure() && receipt.Error().HttpStatus == NoReceipt && m_isRepeatRefused;
    if (receipt.IsSuccess())
        Settle(operation);
    co_return receipt;
}

bool ClanEconomySession::PutAside() {
    if (CanPutAside())
        Settle(*m_pending);
    return !m_pending;
}

void ClanEconomySession::Settle(const ClanOperation& operation) {
    if (!m_journal.Clear(operation))
        return;
    m_pending.reset();
    m_isRepeatRefused = m_isUnknown = false;
}

} // namespace Dravelin::Clans
