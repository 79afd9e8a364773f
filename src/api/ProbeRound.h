#pragma once

#include "api/ApiOptions.h"
#include "api/ApiResult.h"
#include "core/Task.h"

namespace Dravelin {

/// Asks one host whether it is there; the body of a success is the server's time text.
using HostProbe = std::function<Task<ApiResult<QString>>(ApiHost, CancellationToken)>;

/// A host that answered its probe.
struct HostProbeResult {
    int HostIndex = -1;
    ApiHost Host;
    qint64 LatencyMs = 0;
    QString RawBody;

    /// Secure hosts go before rescue hosts, and then the faster one first.
    static bool IsBetterOrEqual(const HostProbeResult& one, const HostProbeResult& other);
};

/// All hosts of an endpoint probed at once, and the ranking of those that answered. The ranking goes on improving as
/// late answers come; they belong to their own round and never reach a later one. Main thread only.
class ProbeRound {
public:
    static std::shared_ptr<ProbeRound> Start(const QList<ApiHost>& hosts, const HostProbe& probe,
                                             const CancellationToken& token);

    /// Ends at the first secure answer; once every secure host has failed, at the first answer of any; or when all
    /// have failed. It also waits for the probe of the host with index `alsoFor`, if there is one.
    Task<> WaitForVerdictAsync(int alsoFor = -1);

    /// Best first.
    const QList<HostProbeResult>& Ranking() const { return m_ranked; }
    const HostProbeResult* Find(int hostIndex) const;
    void Remove(int hostIndex);

private:
    static Task<> ProbeOneAsync(std::shared_ptr<ProbeRound> round, int index, ApiHost host, HostProbe probe,
                                CancellationToken token);
    bool HasVerdict() const;
    void Record(HostProbeResult result);

    QList<HostProbeResult> m_ranked;
    QMap<int, HostSecurityTier> m_pending;
    Completion<> m_nextAnswer;
};

} // namespace Dravelin
