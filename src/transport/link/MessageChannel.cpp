#include "transport/link/MessageChannel.h"

#include "transport/link/IoThread.h"

namespace Dravelin {

class MessageChannel::Mailbox : public std::enable_shared_from_this<Mailbox> {
public:
    Mailbox(Handler handle, qsizetype mostWaitingBytes)
        : handle(std::move(handle)), m_mostWaitingBytes(mostWaitingBytes) {}

    /// From the I/O thread. False when too much waits already.
    bool Put(Event event) {
        const qsizetype bytes = qsizetype(sizeof event) + event.message.size();
        if (event.kind == Event::Received && m_waitingBytes + bytes > m_mostWaitingBytes)
            return false;
        m_waitingBytes += bytes;
        MainThread::Post([self = shared_from_this(), event = std::move(event), bytes] {
            self->m_waitingBytes -= bytes;
            // A copy, since the handler may destroy the channel.
            if (const Handler current = self->handle)
                current(event);
        });
        return true;
    }

    void OnSocket(std::function<void(Socket&)> action) {
        IoThread::Post([self = shared_from_this(), action = std::move(action), work = BackgroundWork()] {
            if (self->socket)
                action(*self->socket);
        });
    }

    /// Main thread; empty once the channel is gone.
    Handler handle;
    /// I/O thread; null once the connection has ended.
    Socket* socket = nullptr;

private:
    const qsizetype m_mostWaitingBytes;
    std::atomic<qsizetype> m_waitingBytes = 0;
};

MessageChannel::MessageChannel(Handler handle, qsizetype mostWaitingBytes,
                               const std::function<Task<>(std::shared_ptr<Mailbox>, CancellationToken)>& open)
    : m_mailbox(std::make_shared<Mailbox>(std::move(handle), mostWaitingBytes)) {
    Forget(open(m_mailbox, m_end.Token()));
}

MessageChannel::~MessageChannel() {
    m_end.Cancel();
    m_mailbox->handle = {};
    m_mailbox->OnSocket(&Socket::Close);
}

void MessageChannel::Send(QByteArray message) {
    m_mailbox->OnSocket([message = std::move(message)](Socket& socket) { socket.Send(message); });
}

MessageChannel::Socket::Socket(std::shared_ptr<Mailbox> mailbox)
    : QObject(IoThread::Context()), m_mailbox(std::move(mailbox)) {
    m_mailbox->socket = this;
}

MessageChannel::Socket::~Socket() {
    m_mailbox->socket = nullptr;
}

void MessageChannel::Socket::Tell(Event::Kind kind, const QByteArray& message) {
    if (m_mailbox->socket && !m_mailbox->Put({kind, message, {}}))
        End(Event::Failed, "More messages arrive than are read.");
}

void MessageChannel::Socket::End(Event::Kind kind, const QString& error) {
    if (!std::exchange(m_mailbox->socket, nullptr))
        return;
    m_mailbox->Put({kind, {}, error});
    deleteLater();
}

} // namespace Dravelin
