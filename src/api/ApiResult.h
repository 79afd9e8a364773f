#pragma once

#include <QString>

#include <exception>
#include <optional>
#include <stdexcept>
#include <variant>

namespace Dravelin {

/// `ApiClient` itself answers the kinds up to `Cancelled`; the rest belong to the features built on it.
enum class ApiErrorKind {
    Network = 1,
    Http,
    Parse,
    Auth,
    InvalidRequest,
    Cancelled,
    SessionChanged,
    Superseded,
    LimitExceeded,
    Busy,
    Rejected,
    Protection,
};

struct ApiError {
    /// Without a message it takes the name of its kind.
    ApiError(ApiErrorKind kind, QString message = {}, qint64 httpStatus = 0, std::exception_ptr exception = {},
             QString rawBody = {}, std::optional<int> serviceCode = {}, bool operationMayHaveCompleted = false);

    ApiErrorKind Kind;
    QString Message;
    /// 0 when there was no answer.
    qint64 HttpStatus;
    std::optional<int> ServiceCode;
    /// The server may have carried out the operation although the call failed.
    bool OperationMayHaveCompleted;
    std::exception_ptr Exception;
    /// The answer as it came. It may hold secrets: never log it.
    QString RawBody;

    bool IsCancelled() const { return Kind == ApiErrorKind::Cancelled; }
    /// The backend does not accept who asks.
    bool IsDenied() const { return Kind == ApiErrorKind::Http && (HttpStatus == 401 || HttpStatus == 403); }
    /// A web server answers for a backend that may be gone.
    bool IsFromGateway() const { return Kind == ApiErrorKind::Http && HttpStatus >= 502 && HttpStatus <= 504; }
    QString ToString() const;
};

/// A value, or the error that stands in its place. An `ApiError` converts to the failure of any result.
template <class T>
class ApiResult {
public:
    ApiResult() : ApiResult(ApiError(ApiErrorKind::Network, "خطای نامشخص")) {}
    ApiResult(ApiError error) : m_outcome(std::in_place_index<1>, std::move(error)) {}

    static ApiResult Ok(T value, std::optional<qint64> userSyncVersion = {}) {
        return ApiResult(std::move(value), userSyncVersion);
    }
    static ApiResult Fail(ApiError error) { return error; }
    static ApiResult Fail(ApiErrorKind kind, QString message, std::exception_ptr exception = {}) {
        return ApiError(kind, std::move(message), 0, std::move(exception));
    }

    bool IsSuccess() const { return m_outcome.index() == 0; }
    bool IsFailure() const { return !IsSuccess(); }
    /// What the server sent in "X-User-Sync-Version" with a success.
    std::optional<qint64> UserSyncVersion() const { return m_userSyncVersion; }

    /// Throws for a failure.
    const T& Value() const {
        if (IsFailure())
            throw std::logic_error("ApiResult.Value خوانده شد در حالی که ناموفق بود: " + ToString().toStdString());
        return std::get<0>(m_outcome);
    }
    T ValueOrDefault() const { return IsSuccess() ? Value() : T{}; }

    /// Throws for a success.
    const ApiError& Error() const { return std::get<1>(m_outcome); }
    template <class Other>
    ApiResult<Other> FailAs() const {
        if (IsSuccess())
            throw std::logic_error("FailAs روی نتیجهی موفق صدا زده شد.");
        return Error();
    }

    QString ToString() const { return IsSuccess() ? "Ok" : Error().ToString(); }

private:
    ApiResult(T value, std::optional<qint64> userSyncVersion)
        : m_outcome(std::in_place_index<0>, std::move(value)), m_userSyncVersion(userSyncVersion) {}

    std::variant<T, ApiError> m_outcome;
    std::optional<qint64> m_userSyncVersion;
};

} // namespace Dravelin
