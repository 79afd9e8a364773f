#pragma once

#include "api/ProbeRound.h"
#include "core/AsyncGate.h"

namespace Dravelin {

/// Decides the one host that all requests of an endpoint go to: it keeps its choice while requests succeed, moves down
/// the ranking after repeated failures, probes anew when that is used up, and pauses with growing waits when nobody
/// answers. Owned by an `ApiClient`, which outlives its tasks. Main thread only.
class EndpointHostSelector {
public:
    EndpointHostSelector(ApiEndpoint endpoint, ApiOptions options, HostProbe probe);

    /// -1 when no host is selected.
    int SelectedIndex() const { return m_selectedIndex; }
    bool HasSelection() const { return m_selectedIndex >= 0; }
    const ApiHost* CurrentHost() const { return HasSelection() ? &m_endpoint.hosts[m_selectedIndex] : nullptr; }
    QString SelectedBaseUrl() const { return HasSelection() ? CurrentHost()->BaseUrl() : QString(); }
    bool IsOnRescuePath() const { return HasSelection() && CurrentHost()->IsRescue(); }
    bool IsInBackoff() const;
    /// The player asks for something: the next request probes at once when there is no host, and also when the last one
    /// failed and there are others.
    void EndBackoff();
    QString DescribeRanking() const;

    /// The body of the probe that made the last first choice; while fresh, it saves asking for the time again.
    QString LastProbeBody;
    bool HasFreshProbeBody() const;
    void ClearProbeBody() { LastProbeBody.clear(); }

    Task<ApiResult<ApiHost>> GetHostAsync(CancellationToken token = {});
    /// Probes all hosts again and moves to a clearly better one. Gives the probe body of the host in use afterwards.
    Task<ApiResult<QString>> RefreshAsync(CancellationToken token = {});

    /// The outcome of one request. Reports about a host that is no longer selected change nothing.
    void ReportSuccess(int requestHostIndex);
    void ReportFailure(int requestHostIndex);
    /// Does not count as a failure, but has the hosts probed once the player asks again.
    void ReportDoubt(int requestHostIndex);

private:
    /// What is known of the selected host since it was last probed.
    enum class Standing { Good, HasFailed, InDoubt };

    /// Does the work of `RefreshAsync`, inside the gate.
    Task<ApiResult<QString>> CompareAsync(CancellationToken token);
    /// Leaves a new round at its verdict, or cancelled.
    Task<> ProbeAsync(CancellationToken token, int alsoFor = -1);
    std::optional<ApiResult<ApiHost>> AnswerWithoutProbing() const;
    /// Why `best` should take over, if it should.
    std::optional<QString> ShouldSwitch(const HostProbeResult& best) const;
    void Select(const HostProbeResult& winner, const QString& why);
    void KeepProbeBody(const QString& body);
    void EnterBackoff();
    QString SelectedForLog() const { return AddressForLog(SelectedBaseUrl()); }
    bool IsAboutSelection(int requestHostIndex) const;
    ApiError NoHostsError() const;

    const ApiEndpoint m_endpoint;
    const ApiOptions m_options;
    const HostProbe m_probe;
    const QString m_name;
    AsyncGate m_gate;
    std::shared_ptr<ProbeRound> m_round = std::make_shared<ProbeRound>();
    int m_selectedIndex = -1;
    int m_consecutiveFailures = 0;
    Standing m_standing = Standing::Good;
    int m_consecutiveProbeRoundFailures = 0;
    double m_backoffUntil = 0;
    double m_probeBodyAt = 0;
};

} // namespace Dravelin
