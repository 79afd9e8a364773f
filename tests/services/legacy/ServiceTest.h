#pragma once

#include "services/legacy/MorvaneService.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "tests/support/local/LocalServersTest.h"

namespace Dravelin {

/// Stands in for the account entry: it only remembers who was accepted.
struct RecordingGame : GameState {
    qint64 entry = 0;
    std::optional<LoginData> accepted;

    qint64 BeginAccountEntry() override { return ++entry; }
    bool IsAccountEntryCurrent(qint64 version) const override { return version == entry; }
    void AcceptAuthenticatedAccount(std::optional<LoginData> data, const QString&, qint64) override { accepted = data; }
};

template <class T>
QString Told(const T& value) {
    if constexpr (std::is_same_v<T, bool>)
        return value ? "true" : "false";
    else if constexpr (std::is_same_v<T, int>)
        return QString::number(value);
    else if constexpr (std::is_same_v<T, ApiResult<bool>>)
        return Told(value.ValueOrDefault());
    else if constexpr (std::is_same_v<T, LoginData>)
        return value.LoginOk ? "account" : "refused" + value.AccessFailureCode;
    else if constexpr (Detail::IsOptional<T>)
        return value ? Told(*value) : "none";
    else if constexpr (Detail::List<T>)
        return QString("[%1]").arg(value.size());
    else
        return "record";
}

/// The service on the local backend, with a bare text for every element of `UIManager`; panels start hidden.
class ServiceTest : public LocalServersTest {
public:
    ServiceTest();

    /// Makes the ready account the cached one.
    void SignIn();
    /// The backend's next answer to this method is this text.
    void Answer(const QString& method, const QString& reply);
    /// Holds the answers to this method, and returns once the first is held.
    void Hold(const QString& method, const Action& start);
    void Release();
    /// Runs until nothing is under way.
    void Settle();

    /// A callback of any signature, which adds what it is told to `heard`.
    auto Hear() {
        return [this](const auto&... values) { heard += QStringList{Told(values)...}.join(' '); };
    }
    QString Notice() const;
    void ClearNotice();
    QList<Local::Request> Sent(const QString& method) { return Https().Requests("services/" + method); }
    LoginData& Cached() { return *game->CashUserData; }
    LoginData& OnServer() { return servers->Accounts().Ready().profile; }

    MorvaneService* service = nullptr;
    UIManager* ui = nullptr;
    RecordingGame* game = nullptr;
    QStringList heard;
};

} // namespace Dravelin
