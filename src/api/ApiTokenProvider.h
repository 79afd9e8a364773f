#pragma once

#include "api/ApiOptions.h"
#include "api/ApiResult.h"
#include "core/AsyncGate.h"

namespace Dravelin {

/// Makes the "Token" header from the backend's clock, whose offset from the device's it measures now and then. The
/// backend's time has no zone and is handled as if it were UTC. Owned by an `ApiClient`, which outlives its tasks.
class ApiTokenProvider {
public:
    using ServerTimeSource = std::function<Task<ApiResult<QString>>(CancellationToken)>;

    ApiTokenProvider(const ApiOptions& options, ServerTimeSource fetchServerTimeRaw);

    /// The offset was measured a while ago at most, and nobody has set the device's clock since.
    bool HasValidOffset() const;
    /// The next token reads the backend's clock again.
    void Invalidate() { m_offsetMs.reset(); }

    Task<ApiResult<QString>> GetTokenAsync(CancellationToken token = {});
    /// Measures the offset unless it is valid; callers that come meanwhile share that one reading.
    Task<ApiResult<bool>> SyncAsync(CancellationToken token = {});

    /// Reads "year|month|day|hour|minute|second", also in quotes.
    static std::optional<QDateTime> ParseServerTime(const QString& raw);
    static QString GenerateToken(const QDateTime& time, const TimeTokenFormat& format = {});

private:
    const TimeTokenFormat m_format;
    const std::chrono::seconds m_resyncInterval;
    const ServerTimeSource m_fetchServerTimeRaw;
    AsyncGate m_syncGate;
    std::optional<qint64> m_offsetMs;
    double m_lastSync = 0;
    double m_clockLead = 0;
    /// The last token, which serves for the rest of its second.
    QString m_token;
    std::optional<qint64> m_tokenSecond;
};

} // namespace Dravelin
