#pragma once

#include "api/UserTransport.h"
#include "core/Log.h"

namespace Dravelin {

/// How a service names its failures; each name is the `Message` of an `ApiError`.
struct ServiceCodes {
    const char* Cancelled;
    const char* InvalidAnswer;
    /// How a request that failed is named. Without it the error keeps its message.
    const char* Unavailable = nullptr;
    /// Finds the service's own code in the body of a failure, or gives nothing.
    QString (*CodeIn)(const QString& body) = nullptr;
};

/// An `ApiError` to throw, as does what reads an answer in which the service refuses.
struct ServiceFailure : std::runtime_error {
    explicit ServiceFailure(ApiError error)
        : std::runtime_error(error.Message.toStdString()), Error(std::move(error)) {}
    ApiError Error;
};

/// A role of the backend that is asked in one user's name. Every client of a feature is built on it: it adds its paths
/// and reads the answers, and no call throws.
///
///     return m_backend.Change("clans/7/title", {{"title", title}}, ct,
///                             [](const QString& answer) { return ClanJson::Title(answer); });
///
/// `read` makes the result of an answer, and throws for one that was not asked for; the log then says why. Nothing is
/// sent twice. After a failed change, `OperationMayHaveCompleted` tells whether the backend may have made it all the
/// same. The calls may outlive this.
class UserBackend {
public:
    /// Throws without a transport.
    UserBackend(std::shared_ptr<IUserTransport> transport, QString userToken);
    /// Asks what `backend` asks, for a service with codes of its own.
    UserBackend(const UserBackend& backend, const ServiceCodes& codes);

    template <class Reader>
    auto Read(QString path, CancellationToken ct, Reader read) const {
        return Call(*this, {Kind::Read, std::move(path), {}}, std::move(ct), std::move(read));
    }
    /// Without a body it is sent by GET, as some older services want it.
    template <class Reader>
    auto Change(QString path, std::optional<Json> body, CancellationToken ct, Reader read) const {
        return Call(*this, {Kind::Change, std::move(path), std::move(body)}, std::move(ct), std::move(read));
    }
    /// A change that may move gems: it waits for its `GemTurn`.
    template <class Reader>
    auto MoveGems(QString path, Json body, CancellationToken ct, Reader read) const {
        return Call(*this, {Kind::MoveGems, std::move(path), std::move(body)}, std::move(ct), std::move(read));
    }

    /// Some older services want it in their query, too.
    const QString& UserToken() const { return m_userToken; }

private:
    enum class Kind { Read, Change, MoveGems };
    struct Request {
        Kind kind;
        QString path;
        std::optional<Json> body;
    };

    template <class Reader, class T = std::invoke_result_t<Reader, const QString&>>
    static Task<ApiResult<T>> Call(UserBackend backend, Request request, CancellationToken ct, Reader read) {
        const ApiResult<QString> answer = co_await backend.Send(request, ct);
        if (answer.IsFailure())
            co_return answer.Error();
        try {
            co_return ApiResult<T>::Ok(read(answer.Value()), answer.UserSyncVersion());
        } catch (const ServiceFailure& refusal) {
            co_return refusal.Error;
        } catch (const std::exception& error) {
            backend.m_problems->Tell("Api", "The answer to " + request.path.section('?', 0, 0), error.what());
            co_return ApiError(ApiErrorKind::Parse, backend.m_codes.InvalidAnswer, 0, std::current_exception(), {}, {},
                               request.kind != Kind::Read);
        }
    }

    Task<ApiResult<QString>> Send(const Request& request, CancellationToken ct) const;

    std::shared_ptr<IUserTransport> m_transport;
    QString m_userToken;
    ServiceCodes m_codes{"Request cancelled.", "Invalid response."};
    std::shared_ptr<ServerProblems> m_problems = std::make_shared<ServerProblems>();
};

/// The answer to a call whose arguments are wrong: nothing is sent.
template <class T>
Task<ApiResult<T>> RefuseCall(const char* code) {
    co_return ApiError(ApiErrorKind::InvalidRequest, code);
}

} // namespace Dravelin
