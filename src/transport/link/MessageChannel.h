#pragma once

#include "core/Task.h"

#include <QByteArray>
#include <QObject>

#include <memory>

namespace Dravelin {

/// One connection that carries whole messages, from its first attempt to its end. Its socket lives on the I/O thread;
/// the main thread hears what happened, in the order in which it happened, and nothing once this is destroyed. That may
/// happen at any time, also while it is being heard, and gives what was sent a moment to go out.
class MessageChannel {
public:
    struct Event {
        enum Kind {
            Connected,
            Received,
            /// The oldest message of which this was not yet told is on its way.
            Sent,
            /// The peer has ended the connection. A cut line may look the same.
            Closed,
            /// There is no connection, or the peer has broken a rule.
            Failed,
        };

        Kind kind;
        QByteArray message;
        /// Why it failed; it never holds the address.
        QString error;
    };
    using Handler = std::function<void(const Event&)>;

    class Socket;
    class Mailbox;

    /// `open` finds the way to the server and has the I/O thread make the socket, unless it is cancelled before. The
    /// connection fails when the messages that wait for the main thread take more than `mostWaitingBytes`.
    MessageChannel(Handler handle, qsizetype mostWaitingBytes,
                   const std::function<Task<>(std::shared_ptr<Mailbox>, CancellationToken)>& open);
    MessageChannel(const MessageChannel&) = delete;
    MessageChannel& operator=(const MessageChannel&) = delete;
    ~MessageChannel();

    /// Once connected; before that, and after the end, nothing happens.
    void Send(QByteArray message);

private:
    std::shared_ptr<Mailbox> m_mailbox;
    CancellationSource m_end;
};

/// The I/O thread's half of a channel. It deletes itself when the connection has ended.
class MessageChannel::Socket : public QObject {
public:
    ~Socket() override;

    virtual void Send(const QByteArray& message) = 0;
    /// Nobody listens any more: sends what it still has, for `TimeToFlush` at most, and ends.
    virtual void Close() = 0;

protected:
    static constexpr std::chrono::seconds TimeToFlush{2};

    explicit Socket(std::shared_ptr<Mailbox> mailbox);

    void Tell(Event::Kind kind, const QByteArray& message = {});
    /// Only the first end counts, and nothing is told after it.
    void End(Event::Kind kind, const QString& error = {});

private:
    std::shared_ptr<Mailbox> m_mailbox;
};

} // namespace Dravelin
