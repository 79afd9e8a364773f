#pragma once

#include "api/ApiTokenProvider.h"
#include "api/EndpointHostSelector.h"

namespace Dravelin {

class PinnedCertificateHandler;

/// The HTTP client of one backend role. It picks the host, adds the tokens and turns every outcome into an `ApiResult`;
/// it never throws and never repeats a request. Made with `std::make_shared`, by `ServiceHub`; a running request keeps
/// it alive. Main thread only.
///
/// Paths are relative to the host and already percent-encoded. `T` is a record to read the answer into, or `QString`
/// for the answer as it is. A null body is sent as no bytes.
class ApiClient : public std::enable_shared_from_this<ApiClient> {
public:
    using UserTokenProvider = std::function<QString()>;

    ApiClient(ApiEndpoint endpoint, ApiOptions options, UserTokenProvider userTokenProvider);

    EndpointId Id() const { return m_endpoint.id; }
    ApiTokenProvider& TokenProvider() { return m_tokenProvider; }
    QString SelectedHost() const { return m_hostSelector.SelectedBaseUrl(); }
    QString HostRanking() const { return m_hostSelector.DescribeRanking(); }
    bool IsOnRescuePath() const { return m_hostSelector.IsOnRescuePath(); }
    bool IsInBackoff() const { return m_hostSelector.IsInBackoff(); }
    void EndBackoff() { m_hostSelector.EndBackoff(); }

    template <class T = QString>
    Task<ApiResult<T>> GetAsync(QString path, CancellationToken token = {}) {
        return Read<T>(SendAsync({.path = path, .access = Access::SignedInUser}, token));
    }
    template <class T = QString>
    Task<ApiResult<T>> GetAnonymousAsync(QString path, CancellationToken token = {}) {
        return Read<T>(SendAsync({.path = path}, token));
    }
    template <class T = QString>
    Task<ApiResult<T>> PostAsync(QString path, const Json& body, CancellationToken token = {}) {
        return Read<T>(SendAsync({"POST", path, BodyBytes(body), Access::SignedInUser}, token));
    }
    template <class T = QString>
    Task<ApiResult<T>> GetForUserAsync(QString path, QString userToken, CancellationToken token = {}) {
        return Read<T>(SendAsync({.path = path, .access = Access::GivenUser, .userToken = userToken}, token));
    }
    template <class T = QString>
    Task<ApiResult<T>> PostForUserAsync(QString path, const Json& body, QString userToken,
                                        CancellationToken token = {}) {
        return Read<T>(SendAsync({"POST", path, BodyBytes(body), Access::GivenUser, userToken}, token));
    }

    /// One method of the older web service, under "services/". With `serviceAuth` it carries the time token; a user
    /// token goes in the method's own query. A body that is a JSON string is sent as that text, without quotes.
    Task<ApiResult<QString>> SendLegacyAsync(QString verb, QString method, Json body, bool serviceAuth,
                                             CancellationToken token = {});
    /// The time token for the selected host.
    Task<ApiResult<QString>> GetServiceTokenAsync(CancellationToken token = {});
    /// Posts without tokens, over HTTPS only, following no redirect. Only status 204 is a success.
    Task<ApiResult<bool>> PostAnonymousNoContentAsync(QString path, Json body, CancellationToken token = {});

private:
    enum class Access { Anonymous, TimeToken, SignedInUser, GivenUser };

    struct Call {
        QByteArray verb = "GET";
        QString path;
        QByteArray body;
        Access access = Access::Anonymous;
        QString userToken;
        QString timeToken;
        /// When not 0, any other status is a failure and no redirect is followed.
        int expectedStatus = 0;
    };

    static QByteArray BodyBytes(const Json& body) { return body.is_null() ? QByteArray() : WriteJson(body); }
    static ApiResult<Json> ParseAnswer(const QString& payload);

    template <class T>
    static ApiResult<T> Deserialize(const ApiResult<QString>& raw) {
        const ApiResult<Json> json = raw.IsSuccess() ? ParseAnswer(raw.Value()) : raw.Error();
        if (json.IsFailure())
            return json.Error();
        try {
            return ApiResult<T>::Ok(FromJson<T>(json.Value()), raw.UserSyncVersion());
        } catch (const JsonError& error) {
            return ApiError(ApiErrorKind::Parse, error.what(), 0, std::current_exception(), raw.Value());
        }
    }

    template <class T>
    static Task<ApiResult<T>> Read(Task<ApiResult<QString>> sending) {
        if constexpr (std::is_same_v<T, QString>)
            co_return co_await std::move(sending);
        else
            co_return Deserialize<T>(co_await std::move(sending));
    }

    Task<ApiResult<QString>> SendAsync(Call call, CancellationToken token);
    Task<ApiResult<QString>> SendRawAsync(ApiHost host, Call call, int timeoutSeconds, CancellationToken token) const;
    Task<ApiResult<QString>> SendToSelectedHostAsync(Call call, CancellationToken token);
    Task<ApiResult<ApiHost>> GetHostAsync(CancellationToken token);
    Task<ApiResult<QString>> ProbeHostAsync(ApiHost host, CancellationToken token) const;
    Task<ApiResult<QString>> FetchServerTimeAsync(CancellationToken token);
    std::shared_ptr<const PinnedCertificateHandler> CertificatePolicy(const ApiHost& host) const;

    const ApiEndpoint m_endpoint;
    const ApiOptions m_options;
    const UserTokenProvider m_userTokenProvider;
    EndpointHostSelector m_hostSelector;
    ApiTokenProvider m_tokenProvider;
    /// A probe may outlive the client.
    const std::shared_ptr<ServerProblems> m_problems = std::make_shared<ServerProblems>();
    /// Where the last request went: another host has another clock.
    int m_lastHostIndex = -1;
};

} // namespace Dravelin
