#pragma once

#include "assistant/RateLimit.h"
#include "core/Task.h"
#include "protocol/assistant/WireMessage.h"
#include "transport/link/Deadline.h"
#include "transport/link/MessageChannel.h"

#include <QObject>
#include <QSet>

namespace Dravelin::Assistant {

/// What the ways to the service share: one session at a time, and its traffic. Main thread only.
///
/// The signals are raised through the owner's dispatch function, in the order of what they tell. One that is stale by
/// then is dropped: after the next attempt all are, and none outlives the client.
class ChatClient : public QObject {
    Q_OBJECT

public:
    /// Runs the action later, never inside the call.
    using Dispatch = std::function<void(Action)>;

    static constexpr size_t MostUnanswered = 128;
    static constexpr double LongestSilenceSeconds = 120;

    ~ChatClient() override;

    /// The service has welcomed the player, and messages may be sent.
    bool IsSessionReady() const { return m_session && m_session->isReady; }
    /// For so long the service wants no messages.
    qint64 BlockedMilliseconds() const { return m_session ? m_session->rate.Blocked() : 0; }

    /// True once the message is on its way. A refusal is told by Error, and costs nothing else.
    Completion<bool> SendMessageAsync(const QString& text);
    virtual void DisconnectAsync();

signals:
    void Connected();
    void SessionStarted(const WireMessage& welcome);
    /// Follows the Error that has caused it, if any.
    void Disconnected(const QString& reason);
    /// The welcome too, and the service's errors; no answers to pings.
    void MessageReceived(const WireMessage& message);
    /// Comes before the message's answer.
    void MessageSent(const WireMessage& message);
    void Error(const QString& message);

protected:
    struct Session {
        ~Session();

        std::unique_ptr<MessageChannel> channel;
        WireMessage welcome;
        bool isReady = false;
        RateLimit rate;

        struct Outgoing {
            WireMessage message;
            Completion<bool> written;
        };
        /// What the socket has not confirmed yet, oldest first.
        std::deque<Outgoing> unwritten;
        QSet<QString> unanswered;

        QString pingId;
        Timer nextPing;
        Deadline pong;
        Timer silence;

        /// Cleared when the player ends the session, who then wants to hear no more of it.
        std::shared_ptr<bool> isWanted = std::make_shared<bool>(true);
    };

    enum class Failure { Reading, Ping };

    explicit ChatClient(Dispatch dispatch) : m_dispatch(std::move(dispatch)) {}

    /// For the player. `detail` is the text of what went wrong.
    virtual QString TextOf(Failure failure, const QString& detail) const = 0;
    virtual bool IsKnown(const QString& type) const { return type == "reply" || type == "error" || type == "pong"; }
    virtual QByteArray Encode(const QByteArray& json) const { return json; }
    /// Throws for a message that breaks the protocol.
    virtual void HandleMessage(const WireMessage& message);

    /// Everything posted before is stale from now on.
    void BeginAttempt() { ++m_generation; }
    void Post(Action action);
    /// For what the player need not hear after having ended the session.
    void PostWanted(Action action);
    void ReportError(const QString& text) {
        Post([this, text] { emit Error(text); });
    }

    void BeginTraffic(const WireMessage& welcome);
    void HandleSent();
    void HandleReceived(const QByteArray& json);
    void AwaitMessage(double seconds);
    void Write(WireMessage message, Completion<bool> written = {});

    void Fail(const QString& reason);
    void Fail(Failure failure, const QString& detail) { Fail(TextOf(failure, detail)); }
    void EndSession(const QString& reason);

    std::unique_ptr<Session> m_session;

private:
    QString RefusalOf(const QString& text);
    void Ping();
    void HandlePingAnswer(const WireMessage& answer);
    void PingIn(double seconds) {
        m_session->nextPing.Start(seconds, [this] { Ping(); });
    }

    const Dispatch m_dispatch;
    qint64 m_generation = 0;
};

} // namespace Dravelin::Assistant
