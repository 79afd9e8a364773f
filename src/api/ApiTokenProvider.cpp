#include "api/ApiTokenProvider.h"

#include "core/Time.h"

#include <QScopeGuard>

namespace Dravelin {

namespace {
/// In seconds, for a clock that was set or corrected; any clock drifts a little.
constexpr double LargestDrift = 5;
} // namespace

ApiTokenProvider::ApiTokenProvider(const ApiOptions& options, ServerTimeSource fetchServerTimeRaw)
    : m_format(options.timeToken), m_resyncInterval(options.TokenResyncInterval()),
      m_fetchServerTimeRaw(std::move(fetchServerTimeRaw)) {
    if (!m_fetchServerTimeRaw)
        throw std::invalid_argument("fetchServerTimeRaw");
}

bool ApiTokenProvider::HasValidOffset() const {
    return m_offsetMs && Time::Real() - m_lastSync < double(m_resyncInterval.count()) &&
           std::abs(Time::ClockLead() - m_clockLead) < LargestDrift;
}

Task<ApiResult<QString>> ApiTokenProvider::GetTokenAsync(CancellationToken token) {
    if (!HasValidOffset()) {
        if (const ApiResult<bool> synced = co_await SyncAsync(token); synced.IsFailure())
            co_return synced.Error();
    }
    const QDateTime now = Time::UtcNow().addMSecs(m_offsetMs.value());
    if (const qint64 second = now.toSecsSinceEpoch(); std::exchange(m_tokenSecond, second) != second)
        m_token = GenerateToken(now, m_format);
    co_return ApiResult<QString>::Ok(m_token);
}

Task<ApiResult<bool>> ApiTokenProvider::SyncAsync(CancellationToken token) {
    if (!co_await m_syncGate.Enter(token))
        co_return ApiError(ApiErrorKind::Cancelled, "همگامسازی زمان لغو شد.");
    const auto leave = qScopeGuard([this] { m_syncGate.Leave(); });
    if (HasValidOffset())
        co_return ApiResult<bool>::Ok(true);

    const QDateTime start = Time::UtcNow();
    const ApiResult<QString> raw = co_await m_fetchServerTimeRaw(token);
    if (raw.IsFailure())
        co_return raw.Error();
    const std::optional<QDateTime> serverTime = ParseServerTime(raw.Value());
    if (!serverTime)
        co_return ApiError(ApiErrorKind::Parse, "زمان سرور قابل تفسیر نبود.", 0, {}, raw.Value());

    // The backend's time is taken to belong to the middle of the exchange.
    m_offsetMs = start.msecsTo(*serverTime) - start.msecsTo(Time::UtcNow()) / 2;
    m_lastSync = Time::Real();
    m_clockLead = Time::ClockLead();
    co_return ApiResult<bool>::Ok(true);
}

std::optional<QDateTime> ApiTokenProvider::ParseServerTime(const QString& raw) {
    QList<int> fields;
    for (const QString& piece : QString(raw).remove('"').split('|')) {
        bool isNumber = false;
        fields += piece.trimmed().toInt(&isNumber);
        if (!isNumber)
            return std::nullopt;
    }
    if (fields.size() != 6 || fields[0] < 1 || fields[0] > 9999)
        return std::nullopt;
    const QDate date(fields[0], fields[1], fields[2]);
    const QTime time(fields[3], fields[4], fields[5]);
    if (!date.isValid() || !time.isValid())
        return std::nullopt;
    return QDateTime(date, time, Qt::UTC);
}

QString ApiTokenProvider::GenerateToken(const QDateTime& time, const TimeTokenFormat& format) {
    const QDate date = time.date();
    const QTime clock = time.time();
    const std::pair<QStringView, int> values[] = {{u"year", date.year()},      {u"month", date.month()},
                                                  {u"day", date.day()},        {u"hour", clock.hour()},
                                                  {u"minute", clock.minute()}, {u"second", clock.second()}};
    QStringList fields;
    for (const QString& wanted : format.order) {
        for (const auto& [name, value] : values) {
            if (name == wanted)
                fields += QString::number(value);
        }
    }
    return QString::fromLatin1(fields.join(format.separator).toUtf8().toBase64());
}

} // namespace Dravelin
