#include "chat/privatechat/PrivateChatDriver.h"

#include "chat/privatechat/PrivateChatOptions.h"
#include "core/Files.h"
#include "core/Setting.h"
#include "engine/platform/Platform.h"
#include "settings/GameState.h"
#include "transport/http/PinnedCertificateHandler.h"

#include <QCoreApplication>

namespace Dravelin::PrivateChat {

using namespace Realtime;

QML_COMPONENT(PrivateChatDriver)

namespace {

constexpr double PollSeconds = 0.25;
constexpr double FirstRetryDelay = 2;
constexpr double LongestRetryDelay = 30;
constexpr double PauseAfterFailure = 10;

RealtimeClientOptions ClientOptions(const PrivateChatOptions& options) {
    RealtimeClientOptions client{.DeviceId = Platform::Current().device->Identifier(),
                                 .ClientVersion = QCoreApplication::applicationVersion(),
                                 .Platform = "Linux"};
    if (!options.PinnedPublicKeyHashes.isEmpty())
        client.CertificateHandler = std::make_shared<PinnedCertificateHandler>("chat", options.PinnedPublicKeyHashes);
    return client;
}

QString TypeNameOf(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& known) {
        return ErrorTypeName(known);
    } catch (...) {
        return "unknown";
    }
}

/// Why the service has refused something; empty for any other failure.
QString RefusalIn(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const RealtimeProtocolErrorException& refusal) {
        return refusal.Error.Code;
    } catch (...) {
        return {};
    }
}

} // namespace

ChatAccount::ChatAccount(const AccountContext& account) : AccountContext(account), Username(CachedAccount().Username) {}

std::optional<ChatAccount> ChatAccount::ReadCurrent() {
    const auto account = ReadFor<ChatAccount>(EndpointId::Main);
    return account && !account->Username.trimmed().isEmpty() ? account : std::nullopt;
}

QString PrivateChatDriver::ErrorText(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const RealtimeProtocolErrorException& refusal) {
        const QString& code = refusal.Error.Code;
        if (code == ErrorCodes::AuthInvalid || code == ErrorCodes::AuthRequired)
            return "ورود به چت تأیید نشد؛ دوباره وارد حساب شوید.";
        if (code == ErrorCodes::RateLimited)
            return "کمی صبر کنید و دوباره پیام بفرستید.";
        if (code == ErrorCodes::MessageVersionConflict)
            return "پیام تغییر کرده است؛ گفتگو را بروزرسانی کنید.";
        if (code == ErrorCodes::ConversationNotAllowed)
            return "برای ارسال پیام، دوستی تأییدشده و نبود بلاک لازم است.";
    } catch (const std::invalid_argument&) {
        return "متن یا مقصد پیام معتبر نیست.";
    } catch (...) {
    }
    return "ارتباط یا همگام‌سازی چت انجام نشد؛ دوباره تلاش کنید.";
}

QString PrivateChatDriver::UnavailableMessage() const {
    return m_failedSession
               ? status
               : "چت در حال آماده‌شدن است؛ کمی بعد دوباره تلاش کنید.";
}

void PrivateChatDriver::Refresh() {
    m_isBlocked = m_isRejected = false;
    m_retryAt = m_syncAt = m_flushAt = 0;
    m_needsSync = true;
    if (m_session)
        m_session->StopWaitingForLink();
    Poll();
}

void PrivateChatDriver::Poll() {
    m_poll.Start(PollSeconds, [this] { Poll(); });
    const auto account = Setting<PrivateChatOptions>().IsAvailable() ? AccountSource() : std::nullopt;
    if (m_account && !(account && account->Session == m_account->Session))
        CloseSession();
    if (!m_account) {
        const bool hasFailed = account && account->Session == m_failedSession;
        if (account && (!hasFailed || (!m_isBlocked && Time::Real() >= m_retryAt)))
            OpenSession(*account);
    } else if (m_session && m_session->IsStopped()) {
        m_failedSession = m_account->Session;
        m_isBlocked = true;
        CloseSession();
        Show("هویت چت تأیید نشد؛ دوباره وارد حساب شوید.");
    } else if (m_session && m_isInitialized) {
        Follow();
    }
}

void PrivateChatDriver::Follow() {
    const double now = Time::Real();
    const RealtimeClient& client = m_session->Client();
    if (client.State() == RealtimeConnectionState::Disconnected) {
        if (!m_isConnecting && !m_isRejected && now >= m_retryAt)
            Forget(ConnectAsync());
    } else if (client.IsReady() && !m_isConnecting) {
        if (m_needsSync && !m_isSyncing && now >= m_syncAt)
            Forget(SyncAsync());
        else if (!m_isFlushing && m_session->HasWaiting() && now >= m_flushAt)
            Forget(FlushAsync());
    }
}

void PrivateChatDriver::OpenSession(const ChatAccount& account) {
    const PrivateChatOptions& options = Setting<PrivateChatOptions>();
    m_account = account;
    try {
        options.Validate();
        m_session = Factory ? Factory(account, options)
                            : std::make_unique<ChatSessionCore>(account.UserId, ClientOptions(options),
                                                                options.DatabasePath(DataFolder(), account.UserId));
    } catch (const std::exception& error) {
        LogFailure(QString("Initialization failed (configuration, %1). %2").arg(ErrorTypeName(error), error.what()));
        m_failedSession = account.Session;
        m_retryAt = Time::Real() + PauseAfterFailure;
        CloseSession();
        return Show("تنظیمات اتصال چت معتبر نیست.");
    }
    m_isInitialized = m_isConnecting = m_isSyncing = m_isFlushing = m_isRejected = m_isBlocked = false;
    m_retryAt = m_syncAt = m_flushAt = 0;
    m_retryDelay = FirstRetryDelay;
    ChatSessionCore* core = m_session.get();
    connect(core, &ChatSessionCore::changed, this, [this] {
        const ChatSnapshot& snapshot = m_session->Snapshot();
        Publish(hasUnread, snapshot.HasUnread.value_or(hasUnread));
        if (!snapshot.Ready && m_isInitialized && !m_isConnecting && !m_isRejected)
            Show("ارتباط چت قطع است؛ تلاش برای اتصال…");
        emit changed();
    });
    connect(core, &ChatSessionCore::newIncoming, this, &PrivateChatDriver::freshMessage);
    connect(core, &ChatSessionCore::listed, this, [this] { Show("متصل"); });
    connect(core, &ChatSessionCore::syncNeeded, this, [this] {
        m_needsSync = true;
        m_syncAt = 0;
        Poll();
    });
    connect(core, &ChatSessionCore::failed, this, [this](const std::exception_ptr& error) {
        Log::Warning("PrivateChat", "Operation failed: " + TypeNameOf(error));
        // That the service is asked too fast is not the player's doing, who has sent nothing.
        if (RefusalIn(error) != ErrorCodes::RateLimited)
            Show(ErrorText(error));
        // What was pushed may be shown only in part.
        if (!std::exchange(m_needsSync, true))
            m_syncAt = Time::Real() + PauseAfterFailure;
    });
    m_life = m_lives.Begin(account.Ended());
    m_sessionEnd.Watch(account.Session, [this] { Poll(); });
    Forget(InitializeAsync());
}

/// It is tried again and again.
void PrivateChatDriver::LogFailure(const QString& line) {
    if (std::exchange(m_loggedFailure, line) != line)
        Log::Warning("PrivateChat", line);
}

void PrivateChatDriver::CloseSession() {
    m_sessionEnd.Stop();
    m_lives.End();
    m_life.reset();
    m_account.reset();
    // A slot of the session may be what has called.
    if (m_session) {
        m_session->disconnect(this);
        m_session->Cancel();
        m_session.release()->deleteLater();
    }
    Publish(hasUnread, false);
    Publish(hasFailed, false);
    Show("در انتظار ورود");
    emit sessionEnded();
}

void PrivateChatDriver::OnHidden() {
    m_poll.Stop();
    m_failedSession.reset();
    if (m_account)
        CloseSession();
}

void PrivateChatDriver::OnPaused(bool paused) {
    if (!paused && m_session)
        Refresh();
}

Task<> PrivateChatDriver::InitializeAsync() {
    const Scope life = *m_life;
    Show("در حال خواندن گفتگوها…");
    std::exception_ptr failure;
    try {
        co_await life(m_session->InitializeAsync());
    } catch (...) {
        failure = std::current_exception();
    }
    life.ThrowIfOver();
    m_failedSession = failure ? m_account->Session : SessionPtr();
    if (failure) {
        LogFailure("Initialization failed (storage, " + TypeNameOf(failure) + ").");
        m_retryAt = Time::Real() + PauseAfterFailure;
        CloseSession();
        co_return Show("آماده‌سازی حافظهٔ چت انجام نشد؛ دوباره تلاش کنید.");
    }
    m_loggedFailure.clear();
    m_isInitialized = true;
    Poll();
}

Task<> PrivateChatDriver::ConnectAsync() {
    const Scope life = *m_life;
    m_isConnecting = true;
    Publish(hasFailed, false);
    Show("در حال اتصال…");
    std::exception_ptr failure;
    try {
        co_await life(
            m_session->ConnectAsync(Setting<PrivateChatOptions>().ServerUrl, m_account->Username, m_account->Token));
    } catch (...) {
        failure = std::current_exception();
    }
    life.ThrowIfOver();
    m_isConnecting = false;
    if (!failure) {
        m_retryDelay = FirstRetryDelay;
        m_needsSync = true;
        m_syncAt = 0;
        co_return Poll();
    }
    const QString refusal = RefusalIn(failure);
    m_isRejected = refusal == ErrorCodes::AuthInvalid || refusal == ErrorCodes::AuthRequired;
    m_retryAt = Time::Real() + m_retryDelay;
    m_retryDelay = std::min(2 * m_retryDelay, LongestRetryDelay);
    Publish(hasFailed, true);
    Show(ErrorText(failure));
}

Task<> PrivateChatDriver::SyncAsync() {
    const Scope life = *m_life;
    m_isSyncing = true;
    m_needsSync = false;
    // The catch-up sends what waits. What is written later must not wait for its end.
    m_flushAt = Time::Real() + PauseAfterFailure;
    Publish(hasFailed, false);
    std::exception_ptr failure;
    try {
        co_await life(m_session->SynchronizeAsync());
    } catch (...) {
        failure = std::current_exception();
    }
    life.ThrowIfOver();
    m_isSyncing = false;
    // A link that came back meanwhile has asked for the next one already.
    if (failure && !std::exchange(m_needsSync, true))
        m_syncAt = Time::Real() + PauseAfterFailure;
    Publish(hasFailed, failure != nullptr);
    Show(failure ? ErrorText(failure) : "متصل");
}

Task<> PrivateChatDriver::FlushAsync() {
    const Scope life = *m_life;
    m_isFlushing = true;
    std::exception_ptr failure;
    try {
        co_await life(m_session->FlushAsync());
    } catch (...) {
        // What waits still does.
        failure = std::current_exception();
    }
    life.ThrowIfOver();
    m_isFlushing = false;
    m_flushAt = Time::Real() + PauseAfterFailure;
}

} // namespace Dravelin::PrivateChat
