#pragma once

#include "account/SessionEndWatch.h"
#include "chat/privatechat/session/ChatSessionCore.h"
#include "engine/scene/Component.h"
#include "services/hub/AccountContext.h"

namespace Dravelin::PrivateChat {

struct PrivateChatOptions;

/// The account that the chat belongs to.
struct ChatAccount : AccountContext {
    explicit ChatAccount(const AccountContext& account);
    /// None for an account without a name either: the service asks for it.
    static std::optional<ChatAccount> ReadCurrent();

    QString Username;
};

/// Keeps a chat session for whoever is signed in, and a link to the service: it connects again after ever longer
/// pauses, catches up, and sends what waits.
class PrivateChatDriver : public Component {
    Q_OBJECT
    SCENE_INSTANCE(PrivateChatDriver, Active)
    /// How the chat stands, in a line.
    SHOWN_VALUE(QString, status, "در انتظار ورود")
    SHOWN_VALUE(bool, hasUnread, false)
    /// The last attempt to connect or to catch up has failed, as the status says, and the next has not begun.
    SHOWN_VALUE(bool, hasFailed, false)

public:
    /// Tells whose chat it is. None ends it.
    std::function<std::optional<ChatAccount>()> AccountSource = ChatAccount::ReadCurrent;
    /// Makes the session, when set, in place of the driver.
    std::function<std::unique_ptr<ChatSessionCore>(const ChatAccount&, const PrivateChatOptions&)> Factory;

    /// Null without an account, and while its store cannot be read.
    ChatSessionCore* Session() const { return m_session.get(); }
    const std::optional<ChatAccount>& Account() const { return m_account; }
    /// What a player is told who asks for the chat when there is no session.
    QString UnavailableMessage() const;
    /// Tries everything again now.
    Q_INVOKABLE void Refresh();

    static QString ErrorText(const std::exception_ptr& error);

signals:
    /// There is no session any more.
    void sessionEnded();
    /// The session has a new snapshot.
    void changed();
    void freshMessage();

protected:
    void OnShown() override { Poll(); }
    void OnHidden() override;
    void OnPaused(bool paused) override;

private:
    void Poll();
    void Follow();
    void OpenSession(const ChatAccount& account);
    void LogFailure(const QString& line);
    void CloseSession();
    Task<> InitializeAsync();
    Task<> ConnectAsync();
    Task<> SyncAsync();
    Task<> FlushAsync();
    void Show(const QString& text) { Publish(status, text); }

    std::optional<ChatAccount> m_account;
    std::unique_ptr<ChatSessionCore> m_session;
    LoadScope m_lives;
    /// The scope of the session's tasks, which end with it.
    std::optional<Scope> m_life;
    SessionEndWatch m_sessionEnd;
    Timer m_poll;
    bool m_isInitialized = false;
    bool m_isConnecting = false;
    bool m_isSyncing = false;
    bool m_isFlushing = false;
    bool m_needsSync = false;
    /// The service does not accept the sign-in; only `Refresh` or a new one helps.
    bool m_isRejected = false;
    /// Whose session could not be opened, or is not to be.
    SessionPtr m_failedSession;
    bool m_isBlocked = false;
    QString m_loggedFailure;
    double m_retryAt = 0;
    double m_retryDelay = 2;
    double m_syncAt = 0;
    double m_flushAt = 0;
};

} // namespace Dravelin::PrivateChat
