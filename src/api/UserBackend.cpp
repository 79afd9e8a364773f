#include "api/UserBackend.h"

#include "api/FailedChange.h"
#include "api/GemTurn.h"

namespace Dravelin {

UserBackend::UserBackend(std::shared_ptr<IUserTransport> transport, QString userToken)
    : m_transport(std::move(transport)), m_userToken(std::move(userToken)) {
    if (!m_transport)
        throw std::invalid_argument("transport");
}

UserBackend::UserBackend(const UserBackend& backend, const ServiceCodes& codes) : UserBackend(backend) {
    m_codes = codes;
}

Task<ApiResult<QString>> UserBackend::Send(const Request& request, CancellationToken ct) const {
    const GemTurn turn = request.kind == Kind::MoveGems ? co_await NextGemTurn() : nullptr;
    if (ct.stop_requested())
        co_return ApiError(ApiErrorKind::Cancelled, m_codes.Cancelled);

    const ApiResult<QString> answer =
        co_await (request.body ? m_transport->PostAsync(request.path, *request.body, m_userToken, ct)
                               : m_transport->GetAsync(request.path, m_userToken, ct));
    const bool isCancelled = ct.stop_requested();
    if (answer.IsSuccess() && !isCancelled)
        co_return answer;

    ApiError error = isCancelled ? ApiError(ApiErrorKind::Cancelled) : answer.Error();
    const QString code = m_codes.CodeIn ? m_codes.CodeIn(error.RawBody) : QString();
    if (error.IsCancelled())
        error.Message = m_codes.Cancelled;
    else if (!code.isEmpty())
        error.Message = code;
    else if (m_codes.Unavailable)
        error.Message = m_codes.Unavailable;
    co_return request.kind == Kind::Read ? error : AsFailedChange(error);
}

} // namespace Dravelin
