#include "transport/link/ByteStream.h"

#include <QTcpSocket>
#include <QTimer>

namespace Dravelin {
namespace {

constexpr qsizetype MostWaitingBytes = 1024 * 1024;

class Socket : public MessageChannel::Socket {
public:
    using Event = MessageChannel::Event;

    explicit Socket(std::shared_ptr<MessageChannel::Mailbox> mailbox) : MessageChannel::Socket(std::move(mailbox)) {
        connect(&m_tcp, &QTcpSocket::connected, this, [this] {
            m_tcp.setSocketOption(QAbstractSocket::LowDelayOption, 1);
            Tell(Event::Connected);
        });
        connect(&m_tcp, &QTcpSocket::readyRead, this, [this] { Tell(Event::Received, m_tcp.readAll()); });
        connect(&m_tcp, &QTcpSocket::errorOccurred, this, [this](QAbstractSocket::SocketError error) {
            if (error == QAbstractSocket::RemoteHostClosedError)
                End(Event::Closed);
            else
                End(Event::Failed, m_tcp.errorString());
        });
    }

    ~Socket() override { m_tcp.disconnect(this); }

    void Connect(const QString& host, quint16 port) { m_tcp.connectToHost(host, port); }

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

} // namespace

std::unique_ptr<MessageChannel> OpenByteStream(const QString& host, quint16 port, MessageChannel::Handler handle) {
    return std::make_unique<MessageChannel>(std::move(handle), MostWaitingBytes,
                                            [host, port](std::shared_ptr<MessageChannel::Mailbox> mailbox) {
                                                (new Socket(std::move(mailbox)))->Connect(host, port);
                                            });
}

} // namespace Dravelin
