#include "transport/link/ByteStream.h"

#include "transport/http/HttpTransport.h"
#include "transport/link/IoThread.h"

#include <QTcpSocket>
#include <QTimer>

namespace Dravelin {
namespace {

constexpr qsizetype MostWaitingBytes = 1024 * 1024;

class Socket : public MessageChannel::Socket {
public:
    using Event = MessageChannel::Event;

    explicit Socket(std::shared_ptr<MessageChannel::Mailbox> mailbox) : MessageChannel::Socket(std::move(mailbox)) {
        connect(&m_tcp, &QTcpSocket::readyRead, this, [this] { Tell(Event::Received, m_tcp.readAll()); });
        connect(&m_tcp, &QTcpSocket::errorOccurred, this, [this](QAbstractSocket::SocketError error) {
            if (error == QAbstractSocket::RemoteHostClosedError)
                End(Event::Closed);
            else
                End(Event::Failed, m_tcp.errorString());
        });
    }

    ~Socket() override { m_tcp.disconnect(this); }

    void Open(const HttpResponse& answer) {
        if (!answer.connection)
            return End(Event::Failed, answer.error);
        m_tcp.setSocketDescriptor(answer.connection->Take());
        m_tcp.setSocketOption(QAbstractSocket::LowDelayOption, 1);
        Tell(Event::Connected);
    }

    void Send(const QByteArray& message) override {
        if (m_tcp.state() != QAbstractSocket::ConnectedState)
            return;
        m_tcp.write(message);
        Tell(Event::Sent);
    }

    void Close() override {
        m_tcp.disconnect(this);
        if (m_tcp.state() != QAbstractSocket::ConnectedState)
            return deleteLater();
        connect(&m_tcp, &QTcpSocket::disconnected, this, &QObject::deleteLater);
        QTimer::singleShot(TimeToFlush, this, &QObject::deleteLater);
        m_tcp.disconnectFromHost();
    }

private:
    QTcpSocket m_tcp;
};

Task<> Open(std::shared_ptr<MessageChannel::Mailbox> mailbox, QString host, quint16 port, CancellationToken end) {
    const HttpResponse answer = co_await ConnectTo(host, port, end);
    ThrowIfCancelled(end);
    IoThread::Post([=] { (new Socket(mailbox))->Open(answer); });
}

} // namespace

std::unique_ptr<MessageChannel> OpenByteStream(const QString& host, quint16 port, MessageChannel::Handler handle) {
    return std::make_unique<MessageChannel>(
        std::move(handle), MostWaitingBytes,
        [&](auto mailbox, CancellationToken end) { return Open(std::move(mailbox), host, port, std::move(end)); });
}

} // namespace Dravelin
