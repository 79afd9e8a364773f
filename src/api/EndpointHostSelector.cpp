#include "api/EndpointHostSelector.h"

#include "core/Time.h"

#include <QScopeGuard>

#include <cmath>

namespace Dravelin {

namespace {

constexpr int SwitchImprovementFactor = 2;
constexpr double ProbeBodyFreshness = 30; // seconds
constexpr auto RefreshCancelled = "تازهسازی هاست لغو شد.";
constexpr auto FirstChoice = "انتخاب اولیه";

} // namespace

EndpointHostSelector::EndpointHostSelector(ApiEndpoint endpoint, ApiOptions options, HostProbe probe)
    : m_endpoint(std::move(endpoint)), m_options(std::move(options)), m_probe(std::move(probe)),
      m_name(EndpointName(m_endpoint.id)) {
    if (!m_probe)
        throw std::invalid_argument("probe");
}

bool EndpointHostSelector::IsInBackoff() const {
    return Time::Real() < m_backoffUntil;
}

void EndpointHostSelector::EndBackoff() {
    m_backoffUntil = 0;
    if (m_standing == Standing::HasFailed && m_endpoint.hosts.size() > 1)
        m_standing = Standing::InDoubt;
}

QString EndpointHostSelector::DescribeRanking() const {
    QStringList items;
    for (const HostProbeResult& result : m_round->Ranking())
        items += QString("%1 (%2ms%3)")
                     .arg(AddressForLog(result.Host.BaseUrl()), QString::number(result.LatencyMs),
                          result.Host.IsRescue() ? " ⚠️نجات" : "");
    return items.isEmpty() ? "(خالی)" : items.join(" → ");
}

bool EndpointHostSelector::HasFreshProbeBody() const {
    return !LastProbeBody.isEmpty() && Time::Real() - m_probeBodyAt < ProbeBodyFreshness;
}

Task<ApiResult<ApiHost>> EndpointHostSelector::GetHostAsync(CancellationToken token) {
    if (const auto answer = AnswerWithoutProbing())
        co_return *answer;
    const ApiError cancelled(ApiErrorKind::Cancelled, "انتخاب هاست لغو شد.");
    if (!co_await m_gate.Enter(token))
        co_return cancelled;
    const auto leave = qScopeGuard([this] { m_gate.Leave(); });
    if (const auto answer = AnswerWithoutProbing())
        co_return *answer;
    if (m_endpoint.hosts.isEmpty())
        co_return NoHostsError();

    if (const int before = m_selectedIndex; HasSelection()) {
        const ApiResult<QString> body = co_await CompareAsync(token);
        if (token.stop_requested())
            co_return cancelled;
        // Other requests may have used up the ranking meanwhile.
        if (!HasSelection())
            co_return body.Error();
        if (m_selectedIndex != before)
            KeepProbeBody(body.ValueOrDefault());
        co_return ApiResult<ApiHost>::Ok(*CurrentHost());
    }

    co_await ProbeAsync(token);
    if (token.stop_requested())
        co_return cancelled;
    if (m_round->Ranking().isEmpty()) {
        EnterBackoff();
        co_return ApiError(
            ApiErrorKind::Network,
            QString("هیچکدام از %1 هاست اندپوینت '%2' پاسخ ندادند.").arg(m_endpoint.hosts.size()).arg(m_name));
    }

    const HostProbeResult best = m_round->Ranking().first();
    m_consecutiveProbeRoundFailures = 0;
    m_backoffUntil = 0;
    Select(best, FirstChoice);
    KeepProbeBody(best.RawBody);
    co_return ApiResult<ApiHost>::Ok(best.Host);
}

Task<ApiResult<QString>> EndpointHostSelector::RefreshAsync(CancellationToken token) {
    if (!co_await m_gate.Enter(token))
        co_return ApiError(ApiErrorKind::Cancelled, RefreshCancelled);
    const auto leave = qScopeGuard([this] { m_gate.Leave(); });
    if (m_endpoint.hosts.isEmpty())
        co_return NoHostsError();
    co_return co_await CompareAsync(token);
}

Task<ApiResult<QString>> EndpointHostSelector::CompareAsync(CancellationToken token) {
    // Without the selected host's own answer, any rival that is a little faster would look like the only one alive.
    co_await ProbeAsync(token, m_selectedIndex);
    if (token.stop_requested())
        co_return ApiError(ApiErrorKind::Cancelled, RefreshCancelled);
    m_standing = Standing::Good;
    if (m_round->Ranking().isEmpty())
        co_return ApiError(ApiErrorKind::Network, QString("در تازهسازی، هیچ هاستی از '%1' پاسخ نداد.").arg(m_name));

    const HostProbeResult best = m_round->Ranking().first();
    if (const std::optional<QString> why = ShouldSwitch(best))
        Select(best, *why);
    co_return ApiResult<QString>::Ok(m_round->Find(m_selectedIndex)->RawBody);
}

void EndpointHostSelector::ReportSuccess(int requestHostIndex) {
    if (!IsAboutSelection(requestHostIndex))
        return;
    m_consecutiveFailures = 0;
    m_consecutiveProbeRoundFailures = 0;
    m_standing = Standing::Good;
}

void EndpointHostSelector::ReportDoubt(int requestHostIndex) {
    if (IsAboutSelection(requestHostIndex) && m_standing == Standing::Good)
        m_standing = Standing::HasFailed;
}

void EndpointHostSelector::ReportFailure(int requestHostIndex) {
    if (!IsAboutSelection(requestHostIndex))
        return;
    ReportDoubt(requestHostIndex);
    if (++m_consecutiveFailures < m_options.FailureThreshold())
        return;
    m_consecutiveFailures = 0;
    m_standing = Standing::Good;
    const QString failedUrl = SelectedForLog();
    m_round->Remove(m_selectedIndex);
    if (m_round->Ranking().isEmpty()) {
        m_selectedIndex = -1;
        Log::Warning("Api", QString("همهی هاستهای رتبهبندیشدهی '%1' مصرف شدند؛ کاوش مجدد.").arg(m_name));
        return;
    }
    m_selectedIndex = m_round->Ranking().first().HostIndex;
    Log::Warning("Api", QString("هاست '%1' اندپوینت '%2' پاسخ نداد؛ جابهجایی به '%3' بدون کاوش مجدد.%4")
                            .arg(failedUrl, m_name, SelectedForLog(),
                                 IsOnRescuePath() ? " ⚠️ هاست امنی نمانده — این مسیر نجات است." : ""));
}

Task<> EndpointHostSelector::ProbeAsync(CancellationToken token, int alsoFor) {
    // A caller cancels its token when it has its answer, too. The hosts that are slower must still get into the
    // ranking.
    const auto untilVerdict = CancellationSource::LinkedTo({token});
    m_round = ProbeRound::Start(m_endpoint.hosts, m_probe, untilVerdict.Token());
    co_await m_round->WaitForVerdictAsync(alsoFor);
}

std::optional<ApiResult<ApiHost>> EndpointHostSelector::AnswerWithoutProbing() const {
    if (HasSelection() && m_standing != Standing::InDoubt)
        return ApiResult<ApiHost>::Ok(*CurrentHost());
    if (HasSelection() || !IsInBackoff())
        return std::nullopt;
    const auto secondsLeft = qint64(std::ceil(m_backoffUntil - Time::Real()));
    return ApiError(ApiErrorKind::Network,
                    QString("سرویس '%1' در دسترس نیست. تلاش مجدد تا %2 ثانیه دیگر.").arg(m_name).arg(secondsLeft));
}

std::optional<QString> EndpointHostSelector::ShouldSwitch(const HostProbeResult& best) const {
    if (!HasSelection())
        return FirstChoice;
    if (best.HostIndex == m_selectedIndex)
        return std::nullopt;
    const HostProbeResult* current = m_round->Find(m_selectedIndex);
    if (!current)
        return "هاست فعلی دیگر پاسخ نمیدهد";
    if (current->Host.IsRescue() && !best.Host.IsRescue())
        return "بازگشت از مسیر نجات به هاست امن";
    if (current->LatencyMs >= SwitchImprovementFactor * best.LatencyMs)
        return QString("هاست بهتر (%1ms در برابر %2ms)").arg(best.LatencyMs).arg(current->LatencyMs);
    return std::nullopt;
}

void EndpointHostSelector::Select(const HostProbeResult& winner, const QString& why) {
    const QString previous = SelectedForLog();
    m_selectedIndex = winner.HostIndex;
    m_consecutiveFailures = 0;
    if (!previous.isEmpty() && previous != SelectedForLog())
        Log::Info("Api", QString("'%1': %2 → %3 — %4. رتبهبندی: %5")
                             .arg(m_name, previous, SelectedForLog(), why, DescribeRanking()));
    if (IsOnRescuePath())
        Log::Warning("Api", QString("⚠️ '%1' روی مسیر نجات نشست (%2) — "
                                    "هیچ هاست امنی در دسترس نبود. در همگامسازی بعدی دوباره تلاش میشود.")
                                .arg(m_name, SelectedForLog()));
}

void EndpointHostSelector::KeepProbeBody(const QString& body) {
    LastProbeBody = body;
    m_probeBodyAt = Time::Real();
}

void EndpointHostSelector::EnterBackoff() {
    const double doubled = std::ldexp(m_options.RetryBackoffSeconds(), m_consecutiveProbeRoundFailures++);
    const int wait = int(std::min<double>(doubled, m_options.MaxRetryBackoffSeconds()));
    m_backoffUntil = Time::Real() + wait;
    Log::Warning(
        "Api", QString("سرویس '%1' در دسترس نیست؛ %2 ثانیه تلاش مجدد نمیشود. ").arg(m_name).arg(wait) +
                   (m_endpoint.IsCritical() ? "این سرویس حیاتی است." : "بقیهی اپ کار میکند و فقط این بخش لود نمیشود."));
}

bool EndpointHostSelector::IsAboutSelection(int requestHostIndex) const {
    return requestHostIndex < 0 || requestHostIndex == m_selectedIndex;
}

ApiError EndpointHostSelector::NoHostsError() const {
    return {ApiErrorKind::InvalidRequest, QString("اندپوینت '%1' هیچ هاستی ندارد.").arg(m_name)};
}

} // namespace Dravelin
