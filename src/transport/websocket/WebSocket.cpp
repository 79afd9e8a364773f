#include "transport/websocket/WebSocket.h"

#include "transport/http/PinnedCertificateHandler.h"
#include "transport/http/Proxy.h"
#include "transport/link/IoThread.h"

#include <QHostInfo>
#include <QNetworkProxy>
#include <QSslConfiguration>
#include <QSslSocket>
#include <QTimer>
#include <QWebSocket>

namespace Dravelin {
namespace {

/// Enough for a busy second on the main thread.
constexpr qsizetype LeastWaitingBytes = 1024 * 1024;
constexpr auto Untrusted = "The server's certificate is not trusted.";
/// Of one address, when there are others: enough for a slow line that loses the first two packets.
constexpr std::chrono::seconds LongestSilence{4};

QNetworkProxy ProxyAt(const QString& address) {
    const QUrl proxy(address.contains("://") ? address : "http://" + address);
    if (proxy.host().isEmpty())
        return QNetworkProxy::NoProxy;
    return {proxy.scheme().startsWith("socks") ? QNetworkProxy::Socks5Proxy : QNetworkProxy::HttpProxy, proxy.host(),
            quint16(proxy.port(1080)), proxy.userName(QUrl::FullyDecoded), proxy.password(QUrl::FullyDecoded)};
}

class Socket : public MessageChannel::Socket {
public:
    using Event = MessageChannel::Event;

    Socket(std::shared_ptr<MessageChannel::Mailbox> mailbox, WebSocketOptions options)
        : MessageChannel::Socket(std::move(mailbox)), m_options(std::move(options)) {
        m_web.setMaxAllowedIncomingFrameSize(quint64(m_options.maxMessageBytes));
        m_web.setMaxAllowedIncomingMessageSize(quint64(m_options.maxMessageBytes));
        connect(&m_web, &QWebSocket::connected, this, [this] {
            m_web.findChild<QTcpSocket*>()->setSocketOption(QAbstractSocket::LowDelayOption, 1);
            m_wasOpen = true;
            Tell(Event::Connected);
        });
        connect(&m_web, &QWebSocket::textMessageReceived, this,
                [this](const QString& text) { Receive(WebSocketOptions::Text, text.toUtf8()); });
        connect(&m_web, &QWebSocket::binaryMessageReceived, this,
                [this](const QByteArray& bytes) { Receive(WebSocketOptions::Binary, bytes); });
        connect(&m_web, &QWebSocket::disconnected, this, &Socket::EndAsDisconnected);
        // Since Qt 6.11 a socket goes on reading after a fault, until the server has answered its close.
        connect(&m_web, &QWebSocket::aboutToClose, this, &Socket::EndAsDisconnected);
        // A refused upgrade gives this alone, and would stay half open.
        connect(&m_web, qOverload<QAbstractSocket::SocketError>(&QWebSocket::error), this, [this] {
            if (m_web.state() != QAbstractSocket::ConnectedState)
                Fail(m_isRefused ? Untrusted : m_web.errorString());
        });
        connect(&m_web, &QWebSocket::sslErrors, this, [this] {
            m_isRefused = m_options.certificateHandler && !IsPinned(m_web.sslConfiguration().peerCertificate());
            if (m_options.certificateHandler && !m_isRefused)
                m_web.ignoreSslErrors();
        });
    }

    ~Socket() override { m_web.disconnect(this); }

    void Open(const QString& proxy) {
        m_web.setProxy(ProxyAt(proxy));
        m_web.open(m_url);
        if (auto* socket = m_web.findChild<QTcpSocket*>(); socket && proxy.isEmpty())
            PassOverSilentAddresses(*socket);
        // A chain that is in order never comes to sslErrors, whatever its key. At this moment the request lies in the
        // socket's buffer, so the answer must not wait for the event loop.
        if (auto* tls = m_web.findChild<QSslSocket*>(); tls && m_options.certificateHandler)
            connect(
                tls, &QSslSocket::encrypted, this,
                [this, tls] {
                    if (!IsPinned(tls->peerCertificate()))
                        Fail(Untrusted);
                },
                Qt::DirectConnection);
    }

    void Send(const QByteArray& message) override {
        if (m_web.state() != QAbstractSocket::ConnectedState)
            return;
        if (m_options.format == WebSocketOptions::Text)
            m_web.sendTextMessage(QString::fromUtf8(message));
        else
            m_web.sendBinaryMessage(message);
        Tell(Event::Sent);
    }

    void Close() override {
        m_web.disconnect(this);
        if (m_web.state() != QAbstractSocket::ConnectedState)
            return deleteLater();
        connect(&m_web, &QWebSocket::disconnected, this, &QObject::deleteLater);
        QTimer::singleShot(TimeToFlush, this, &QObject::deleteLater);
        m_web.close(QWebSocketProtocol::CloseCodeNormal, "Client disconnect");
    }

private:
    /// By itself the socket turns to a name's next address after half a minute, when nobody waits for it any more.
    void PassOverSilentAddresses(QTcpSocket& socket) {
        connect(&m_silence, &QTimer::timeout, &socket, [this, &socket] {
            if (socket.state() != QAbstractSocket::ConnectingState)
                return;
            // The socket has asked the same before, so the answer is at hand.
            QHostInfo::lookupHost(m_url.host(), &socket,
                                  [this, &socket](const QHostInfo& host) { TryNext(host.addresses(), socket); });
        });
        m_silence.setSingleShot(true);
        m_silence.start(LongestSilence);
        // However long the look-up takes, each address gets its time.
        connect(&socket, &QTcpSocket::hostFound, &m_silence, qOverload<>(&QTimer::start));
    }

    void TryNext(QList<QHostAddress> addresses, QTcpSocket& socket) {
        if (++m_triedAddresses >= addresses.size() || socket.state() != QAbstractSocket::ConnectingState)
            return;
        // A network may carry nothing of the first one's kind.
        const auto first = addresses.first().protocol();
        std::partition(addresses.begin() + 1, addresses.end(),
                       [=](const auto& next) { return next.protocol() != first; });
        const QString next = addresses[m_triedAddresses].toString();
        {
            // To the outer socket it goes on connecting.
            const QSignalBlocker quietly(socket);
            socket.abort();
        }
        if (auto* tls = qobject_cast<QSslSocket*>(&socket))
            tls->connectToHostEncrypted(next, quint16(m_url.port(443)), m_url.host());
        else
            socket.connectToHost(next, quint16(m_url.port(80)));
    }

    bool IsPinned(const QSslCertificate& certificate) const {
        return m_options.certificateHandler->ValidateCertificate(certificate.toDer());
    }

    void Receive(WebSocketOptions::Format format, const QByteArray& message) {
        if (format == m_options.format)
            Tell(Event::Received, message);
        else
            Fail(format == WebSocketOptions::Text ? "Server sent a non-binary WebSocket frame."
                                                  : "Server sent a binary WebSocket frame.");
    }

    void EndAsDisconnected() {
        if (!m_wasOpen)
            // The socket knows the reason only when this signal is over.
            return QTimer::singleShot(0, this, [this] { Fail(m_web.errorString()); });
        switch (m_web.closeCode()) {
        // What the socket itself finds wrong comes as the code that it sends.
        case QWebSocketProtocol::CloseCodeProtocolError:
        case QWebSocketProtocol::CloseCodeWrongDatatype:
        case QWebSocketProtocol::CloseCodeTooMuchData: return Fail(m_web.closeReason());
        default: End(Event::Closed);
        }
    }

    void Fail(const QString& error) {
        m_web.disconnect(this);
        End(Event::Failed, error);
        m_web.abort();
    }

    const WebSocketOptions m_options;
    const QUrl m_url{m_options.url};
    QWebSocket m_web;
    QTimer m_silence;
    qsizetype m_triedAddresses = 0;
    bool m_wasOpen = false;
    /// By its pins. The socket's own objections to the certificate do not count then.
    bool m_isRefused = false;
};

Task<> Open(std::shared_ptr<MessageChannel::Mailbox> mailbox, WebSocketOptions options, CancellationToken end) {
    const QString proxy = co_await WaitOrCancel(FindProxy(QUrl(options.url)), end);
    IoThread::Post([=] { (new Socket(mailbox, options))->Open(proxy); });
}

} // namespace

std::unique_ptr<MessageChannel> OpenWebSocket(const WebSocketOptions& options, MessageChannel::Handler handle) {
    const qsizetype mostWaitingBytes = std::max(LeastWaitingBytes, 4 * options.maxMessageBytes);
    return std::make_unique<MessageChannel>(
        std::move(handle), mostWaitingBytes,
        [&](auto mailbox, CancellationToken end) { return Open(std::move(mailbox), options, std::move(end)); });
}

} // namespace Dravelin
