#pragma once

#include "core/Record.h"

#include <QStringList>

#include <chrono>

namespace Dravelin {

/// The roles of the backend. Without `Main` nobody can sign in; the others only cost their own features.
enum class EndpointId { Main = 0, Clan = 1, Social = 2 };

QString EndpointName(EndpointId id);

enum class CertificateMode {
    /// The system's chain of trust and the host name.
    Standard = 0,
    /// The server's public key must be one of the host's pins.
    Pinned = 1,
    /// Checked exactly as `Standard`, despite its name: it marks a host that is used only when no other answers.
    AcceptAny = 2,
};

enum class HostSecurityTier { Secure = 0, Rescue = 1 };

struct ApiHost {
    QString baseUrl;
    CertificateMode certificateMode = CertificateMode::Standard;
    QStringList pinnedPublicKeyHashes;
    RECORD(baseUrl, certificateMode | Within(0, 2), pinnedPublicKeyHashes)

    /// Trimmed and ending in a slash; a blank address stays empty.
    static QString Normalize(const QString& url);
    QString BaseUrl() const { return Normalize(baseUrl); }
    bool IsRescue() const { return certificateMode == CertificateMode::AcceptAny; }
    HostSecurityTier Tier() const { return IsRescue() ? HostSecurityTier::Rescue : HostSecurityTier::Secure; }
    /// Anybody on the way could read a password that is sent there.
    bool IsInTheClear() const;
    bool IsValid(EndpointId owner, QString& reason) const;
};

struct ApiEndpoint {
    bool enabled = true;
    EndpointId id = EndpointId::Main;
    QList<ApiHost> hosts;
    RECORD(enabled, id | Within(0, 2), hosts)

    bool IsCritical() const { return id == EndpointId::Main; }
    /// A disabled endpoint is valid whatever it holds.
    bool IsValid(QString& reason) const;
};

/// How the fields of the clock are joined into the time token; a contract with the backend.
struct TimeTokenFormat {
    QStringList order{"year", "month", "day", "hour", "minute", "second"};
    QString separator = "|";
    RECORD(order, separator)

    bool IsValid() const;
};

/// The deployment's settings for the backend, reached by `Setting<ApiOptions>()`. The fields keep what was configured;
/// the accessors give what is used.
struct ApiOptions {
    QList<ApiEndpoint> endpoints;
    QString serverTimePath = "services/GetTime";
    int requestTimeoutSeconds = 10;
    int probeTimeoutSeconds = 4;
    int failureThreshold = 3;
    int retryBackoffSeconds = 5;
    int maxRetryBackoffSeconds = 60;
    int tokenResyncMinutes = 10;
    TimeTokenFormat timeToken;
    RECORD(endpoints, serverTimePath, requestTimeoutSeconds, probeTimeoutSeconds, failureThreshold, retryBackoffSeconds,
           maxRetryBackoffSeconds, tokenResyncMinutes, timeToken)

    QString ServerTimePath() const;
    int RequestTimeoutSeconds() const { return std::max(1, requestTimeoutSeconds); }
    int ProbeTimeoutSeconds() const { return std::max(1, probeTimeoutSeconds); }
    int FailureThreshold() const { return std::max(1, failureThreshold); }
    int RetryBackoffSeconds() const { return std::max(1, retryBackoffSeconds); }
    int MaxRetryBackoffSeconds() const { return std::max(RetryBackoffSeconds(), maxRetryBackoffSeconds); }
    std::chrono::minutes TokenResyncInterval() const { return std::chrono::minutes(std::max(1, tokenResyncMinutes)); }

    const ApiEndpoint* FindEndpoint(EndpointId id) const;
    /// Does not look at the hosts: `ApiEndpoint::IsValid` does.
    bool Validate(QString& reason) const;
};

} // namespace Dravelin
