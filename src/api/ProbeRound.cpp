#include "api/ProbeRound.h"

#include "core/Time.h"

namespace Dravelin {

bool HostProbeResult::IsBetterOrEqual(const HostProbeResult& one, const HostProbeResult& other) {
    return std::pair(one.Host.Tier(), one.LatencyMs) <= std::pair(other.Host.Tier(), other.LatencyMs);
}

std::shared_ptr<ProbeRound> ProbeRound::Start(const QList<ApiHost>& hosts, const HostProbe& probe,
                                              const CancellationToken& token) {
    auto round = std::make_shared<ProbeRound>();
    for (int index = 0; index < hosts.size(); ++index)
        Forget(ProbeOneAsync(round, index, hosts[index], probe, token));
    return round;
}

Task<> ProbeRound::WaitForVerdictAsync(int alsoFor) {
    while (!HasVerdict() || m_pending.contains(alsoFor))
        co_await Completion<>(m_nextAnswer);
}

const HostProbeResult* ProbeRound::Find(int hostIndex) const {
    const auto found = std::ranges::find(m_ranked, hostIndex, &HostProbeResult::HostIndex);
    return found == m_ranked.end() ? nullptr : &*found;
}

void ProbeRound::Remove(int hostIndex) {
    m_ranked.removeIf([=](const HostProbeResult& result) { return result.HostIndex == hostIndex; });
}

Task<> ProbeRound::ProbeOneAsync(std::shared_ptr<ProbeRound> round, int index, ApiHost host, HostProbe probe,
                                 CancellationToken token) {
    round->m_pending[index] = host.Tier();
    const QDateTime start = Time::UtcNow();
    try {
        if (const ApiResult<QString> answer = co_await probe(host, token); answer.IsSuccess())
            round->Record({index, host, start.msecsTo(Time::UtcNow()), answer.Value()});
    } catch (const std::exception& error) {
        Log::Warning("Api", "Probe failed: " + ErrorTypeName(error));
    }
    round->m_pending.remove(index);
    std::exchange(round->m_nextAnswer, {}).TrySet();
}

bool ProbeRound::HasVerdict() const {
    if (m_ranked.isEmpty())
        return m_pending.isEmpty();
    return !m_ranked.first().Host.IsRescue() || !m_pending.values().contains(HostSecurityTier::Secure);
}

void ProbeRound::Record(HostProbeResult result) {
    const auto firstWorse = std::ranges::find_if_not(std::as_const(m_ranked), [&](const HostProbeResult& ranked) {
        return HostProbeResult::IsBetterOrEqual(ranked, result);
    });
    m_ranked.insert(firstWorse, std::move(result));
}

} // namespace Dravelin
