#include "api/ApiClient.h"

#include "protocol/ClientAccessPolicy.h"
#include "transport/http/HttpTransport.h"
#include "transport/http/PinnedCertificateHandler.h"

namespace Dravelin {

namespace {

using TextResult = ApiResult<QString>;

bool IsBlank(QStringView text) {
    return text.trimmed().isEmpty();
}

bool IsPlainHttps(const QString& address) {
    const QUrl url(address, QUrl::StrictMode);
    return url.isValid() && url.scheme() == "https" && !url.host().isEmpty() && url.userInfo().isEmpty();
}

ApiError RequestCancelled() {
    return {ApiErrorKind::Cancelled, "Request cancelled."};
}

TextResult ResultOf(const HttpResponse& response, int expectedStatus) {
    if (response.outcome == HttpOutcome::Cancelled)
        return ApiError(ApiErrorKind::Cancelled, "درخواست لغو شد.");
    const QString body = response.outcome == HttpOutcome::TooLarge ? QString() : QString::fromUtf8(response.body);
    if (!response.IsSuccess()) {
        const auto kind = response.outcome == HttpOutcome::ProtocolError ? ApiErrorKind::Http : ApiErrorKind::Network;
        return ApiError(kind, response.error, response.status, {}, body);
    }
    if (expectedStatus != 0 && response.status != expectedStatus)
        return ApiError(ApiErrorKind::Http, "Unexpected HTTP success status.", response.status);

    const auto header = response.headers.constFind("x-user-sync-version");
    if (header == response.headers.cend())
        return TextResult::Ok(body);
    try {
        return TextResult::Ok(body, ClientAccessPolicy::ParseSyncVersionHeader(QString::fromUtf8(*header)));
    } catch (const std::exception& error) {
        return TextResult::Fail(ApiErrorKind::Network, error.what(), std::current_exception());
    }
}

} // namespace

ApiClient::ApiClient(ApiEndpoint endpoint, ApiOptions options, UserTokenProvider userTokenProvider)
    : m_endpoint(std::move(endpoint)), m_options(std::move(options)), m_userTokenProvider(std::move(userTokenProvider)),
      m_hostSelector(m_endpoint, m_options, std::bind_front(&ApiClient::ProbeHostAsync, this)),
      m_tokenProvider(m_options, std::bind_front(&ApiClient::FetchServerTimeAsync, this)) {
    if (!m_userTokenProvider)
        throw std::invalid_argument("userTokenProvider");
}

Task<TextResult> ApiClient::SendLegacyAsync(QString verb, QString method, Json body, bool serviceAuth,
                                            CancellationToken token) {
    if (IsBlank(method) || method.startsWith('/') || method.section('?', 0, 0).contains(':') ||
        (verb != "GET" && verb != "POST"))
        co_return ApiError(ApiErrorKind::InvalidRequest, "Invalid legacy service request.");
    if (token.stop_requested())
        co_return RequestCancelled();
    try {
        const QByteArray bytes = body.is_string() ? body.get<QString>().toUtf8() : BodyBytes(body);
        co_return co_await SendAsync(
            {verb.toLatin1(), "services/" + method, bytes, serviceAuth ? Access::TimeToken : Access::Anonymous}, token);
    } catch (const std::exception&) {
        co_return TextResult::Fail(ApiErrorKind::Network, "Legacy request failed.", std::current_exception());
    }
}

Task<TextResult> ApiClient::GetServiceTokenAsync(CancellationToken token) {
    const auto self = shared_from_this();
    if (token.stop_requested())
        co_return RequestCancelled();
    if (const ApiResult<ApiHost> host = co_await GetHostAsync(token); host.IsFailure())
        co_return host.Error();
    const TextResult timeToken = co_await m_tokenProvider.GetTokenAsync(token);
    if (timeToken.IsSuccess())
        m_lastHostIndex = m_hostSelector.SelectedIndex();
    co_return timeToken;
}

Task<ApiResult<bool>> ApiClient::PostAnonymousNoContentAsync(QString path, Json body, CancellationToken token) {
    const auto self = shared_from_this();
    if (IsBlank(path))
        co_return ApiError(ApiErrorKind::InvalidRequest, "A request path is required.");
    if (token.stop_requested())
        co_return RequestCancelled();
    const ApiResult<ApiHost> host = co_await m_hostSelector.GetHostAsync(token);
    if (host.IsFailure())
        co_return host.Error();
    if (!IsPlainHttps(host.Value().BaseUrl()))
        co_return ApiError(ApiErrorKind::InvalidRequest, "This credential-bearing operation requires HTTPS.");

    const TextResult answer = co_await SendToSelectedHostAsync(
        {.verb = "POST", .path = path, .body = BodyBytes(body), .expectedStatus = 204}, token);
    co_return answer.IsSuccess() ? ApiResult<bool>::Ok(true) : answer.Error();
}

ApiResult<Json> ApiClient::ParseAnswer(const QString& payload) {
    if (IsBlank(payload))
        return ApiError(ApiErrorKind::Parse, "پاسخ خالی بود.", 0, {}, payload);
    try {
        Json json = ParseJson(payload.toUtf8(), JsonOptions::Lenient());
        if (json.is_null())
            return ApiError(ApiErrorKind::Parse, "پاسخ به null تبدیل شد.", 0, {}, payload);
        return ApiResult<Json>::Ok(std::move(json));
    } catch (const JsonError& error) {
        return ApiError(ApiErrorKind::Parse, error.what(), 0, std::current_exception(), payload);
    }
}

Task<TextResult> ApiClient::SendAsync(Call call, CancellationToken token) {
    const auto self = shared_from_this();
    if (call.access == Access::GivenUser && IsBlank(call.userToken))
        co_return ApiError(ApiErrorKind::Auth, "A session token is required.");
    if (IsBlank(call.path))
        co_return ApiError(ApiErrorKind::InvalidRequest, "مسیر درخواست خالی است.");
    if (const ApiResult<ApiHost> host = co_await GetHostAsync(token); host.IsFailure())
        co_return host.Error();

    if (call.access != Access::Anonymous) {
        const TextResult timeToken = co_await m_tokenProvider.GetTokenAsync(token);
        if (timeToken.IsFailure())
            co_return timeToken;
        call.timeToken = timeToken.Value();
    }
    if (call.access == Access::SignedInUser) {
        call.userToken = m_userTokenProvider();
        if (call.userToken.isEmpty())
            co_return ApiError(ApiErrorKind::Auth, "توکن کاربر موجود نیست — کاربر وارد نشده است.");
    }
    if (!m_hostSelector.HasSelection())
        co_return ApiError(ApiErrorKind::Network, QString("اندپوینت '%1' هاست فعالی ندارد.").arg(EndpointName(Id())));

    m_lastHostIndex = m_hostSelector.SelectedIndex();
    const TextResult answer = co_await SendToSelectedHostAsync(std::move(call), token);
    if (answer.IsFailure() && answer.Error().IsDenied())
        m_tokenProvider.Invalidate();
    co_return answer;
}

Task<TextResult> ApiClient::SendToSelectedHostAsync(Call call, CancellationToken token) {
    const int hostIndex = m_hostSelector.SelectedIndex();
    const TextResult answer =
        co_await SendRawAsync(m_endpoint.hosts[hostIndex], std::move(call), m_options.RequestTimeoutSeconds(), token);
    if (answer.IsSuccess())
        m_hostSelector.ReportSuccess(hostIndex);
    else if (answer.Error().Kind == ApiErrorKind::Network)
        m_hostSelector.ReportFailure(hostIndex);
    else if (answer.Error().IsFromGateway())
        m_hostSelector.ReportDoubt(hostIndex);
    co_return answer;
}

// Neither this nor a probe touches the client after its wait: a probe that comes late may outlive it.
Task<TextResult> ApiClient::SendRawAsync(ApiHost host, Call call, int timeoutSeconds, CancellationToken token) const {
    const QString path = call.path.startsWith('/') ? call.path.mid(1) : call.path;
    const bool registers = Id() == EndpointId::Main && call.verb == "POST" &&
                           path.compare(u"services/RegisterNew", Qt::CaseInsensitive) == 0;
    const bool removesMember = Id() == EndpointId::Clan && call.verb == "GET" &&
                               path.startsWith(u"services/RemoveMemberFromClan?", Qt::CaseInsensitive);
    const bool spendsClanGoods =
        Id() == EndpointId::Clan && call.verb == "POST" &&
        (path == u"clan-achievements/treasury/transfers" || path == u"clan-achievements/vip-assignments");

    HttpRequest request{.verb = call.verb,
                        .url = host.BaseUrl() + path,
                        .headers = {{"Accept", "application/json"}},
                        .timeout = std::chrono::seconds(timeoutSeconds),
                        .certificateHandler = CertificatePolicy(host)};
    if (registers) {
        if (!IsPlainHttps(request.url))
            co_return ApiError(ApiErrorKind::InvalidRequest, "Registration requires HTTPS.");
        call.expectedStatus = 200;
    }
    if (call.verb == "POST") {
        request.body = call.body;
        request.headers["Content-Type"] = "application/json";
    }
    if (!call.timeToken.isEmpty())
        request.credentials["Token"] = call.timeToken.toUtf8();
    if (!call.userToken.isEmpty())
        request.credentials["TokenUser"] = call.userToken.toUtf8();
    if (removesMember)
        request.headers["Cache-Control"] = "no-store";
    if (call.expectedStatus != 0 || removesMember || spendsClanGoods)
        request.redirectLimit = 0;

    const HttpResponse response = co_await SendHttp(std::move(request), token);
    const bool isRedirect = response.status >= 300 && response.status < 400;
    if (isRedirect && registers)
        co_return ApiError(ApiErrorKind::Http, "Registration redirected.", response.status);
    if (isRedirect && removesMember)
        co_return ApiError(ApiErrorKind::Http, "Member removal redirected.", response.status, {}, {}, {}, true);
    co_return ResultOf(response, call.expectedStatus);
}

Task<ApiResult<ApiHost>> ApiClient::GetHostAsync(CancellationToken token) {
    const ApiResult<ApiHost> host = co_await m_hostSelector.GetHostAsync(token);
    if (host.IsSuccess() && m_lastHostIndex >= 0 && m_lastHostIndex != m_hostSelector.SelectedIndex())
        m_tokenProvider.Invalidate();
    co_return host;
}

Task<TextResult> ApiClient::ProbeHostAsync(ApiHost host, CancellationToken token) const {
    const auto problems = m_problems;
    const QString address = AddressForLog(host.BaseUrl() + m_options.ServerTimePath());
    const TextResult answer =
        co_await SendRawAsync(host, {.path = m_options.ServerTimePath()}, m_options.ProbeTimeoutSeconds(), token);
    if (answer.IsSuccess())
        problems->Tell("Api", address,
                       ApiTokenProvider::ParseServerTime(answer.Value()) ? "" : "Its answer is not the time.");
    else if (!answer.Error().IsCancelled())
        problems->Tell("Api", address, answer.Error().Message);
    co_return answer;
}

Task<TextResult> ApiClient::FetchServerTimeAsync(CancellationToken token) {
    if (const ApiResult<ApiHost> host = co_await m_hostSelector.GetHostAsync(token); host.IsFailure())
        co_return host.Error();
    if (m_hostSelector.HasFreshProbeBody()) {
        const QString body = m_hostSelector.LastProbeBody;
        m_hostSelector.ClearProbeBody();
        co_return TextResult::Ok(body);
    }
    co_return co_await m_hostSelector.RefreshAsync(token);
}

std::shared_ptr<const PinnedCertificateHandler> ApiClient::CertificatePolicy(const ApiHost& host) const {
    if (host.certificateMode != CertificateMode::Pinned)
        return nullptr;
    return std::make_shared<PinnedCertificateHandler>(EndpointName(Id()) + " → " + AddressForLog(host.BaseUrl()),
                                                      host.pinnedPublicKeyHashes);
}

} // namespace Dravelin
