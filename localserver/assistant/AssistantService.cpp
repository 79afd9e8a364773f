#include "localserver/assistant/AssistantService.h"

#include "assistant/AssistantSettings.h"
#include "core/Files.h"
#include "localserver/service/Services.h"
#include "protocol/assistant/ChatFrames.h"

#include <QSslConfiguration>
#include <QTcpServer>
#include <QTcpSocket>
#include <QWebSocket>
#include <QWebSocketServer>

namespace Dravelin::Local {

using Assistant::ChatFrames;
using Assistant::WireMessage;

namespace {

constexpr auto PicturePath = "assistant/picture.png";
/// In a test the server shares its thread, and may itself be the one who is late.
constexpr int HandshakeMilliseconds = 120'000;

template <class Server>
struct Listener : Server {
    using Server::Server;
    quint16 Port() const { return Server::serverPort(); }
};

/// `make` gives a Listener.
template <class Make>
auto Listen(Services& services, const QString& name, Make make) {
    return services.OnKeptPort(name, [&](quint16 port) {
        auto server = make();
        if (!server->listen(QHostAddress::LocalHost, port))
            throw std::runtime_error("The assistant cannot listen.");
        return server;
    });
}

} // namespace

AssistantService::AssistantService(Services& services)
    : m_identified{&services.Accounts(), services.Https().BaseUrl() + PicturePath} {
    services.Https().Route("GET", PicturePath, [](const Request&) {
        return Response::Bytes(ReadFile(ArtFolder() + "/delivered/avatar/1.png").value_or(""), "image/png");
    });

    QSslConfiguration tls;
    tls.setLocalCertificate(services.ServerCertificate().certificate);
    tls.setPrivateKey(services.ServerCertificate().key);
    Assistant::AssistantSettings settings{.PinnedPublicKeyHashes = {services.Pin()}};
    for (const char* name : {"assistant", "second assistant"}) {
        auto server = Listen(services, name, [&] {
            auto made = std::make_unique<Listener<QWebSocketServer>>("assistant", QWebSocketServer::SecureMode);
            made->setSslConfiguration(tls);
            made->setHandshakeTimeout(HandshakeMilliseconds);
            return made;
        });
        connect(server.get(), &QWebSocketServer::newConnection, this, [this, server = server.get()] {
            while (QWebSocket* peer = server->nextPendingConnection())
                Serve(peer);
        });
        settings.addresses += QString("wss://127.0.0.1:%1/chat").arg(server->Port());
        m_webServers.push_back(std::move(server));
    }
    services.clientSettings["assistant"] = ToJson(settings);

    m_tcpServer = Listen(services, "assistant over TCP", [] { return std::make_unique<Listener<QTcpServer>>(); });
    connect(m_tcpServer.get(), &QTcpServer::newConnection, this, [this] {
        while (QTcpSocket* peer = m_tcpServer->nextPendingConnection())
            Serve(peer);
    });
}

AssistantService::~AssistantService() {
    // One that broke during its handshake never tells that it has ended.
    qDeleteAll(std::exchange(m_peers, {}));
}

quint16 AssistantService::TcpPort() const {
    return m_tcpServer->serverPort();
}

void AssistantService::BreakLinks() {
    for (QWebSocket* peer : std::exchange(m_peers, {}))
        peer->abort();
}

void AssistantService::Serve(QWebSocket* peer) {
    peer->setMaxAllowedIncomingFrameSize(WireMessage::MaximumBytes);
    peer->setMaxAllowedIncomingMessageSize(WireMessage::MaximumBytes);
    const auto conversation = std::make_shared<Conversation>(
        m_identified,
        [peer](const WireMessage& message) { peer->sendTextMessage(QString::fromUtf8(message.ToUtf8())); },
        [peer] { peer->close(); });
    connect(peer, &QWebSocket::textMessageReceived, peer,
            [conversation](const QString& text) { conversation->Handle(text.toUtf8()); });
    connect(peer, &QWebSocket::binaryMessageReceived, peer, [peer] { peer->close(); });
    m_peers.insert(peer);
    connect(peer, &QWebSocket::disconnected, this, [this, peer] {
        m_peers.remove(peer);
        peer->deleteLater();
    });
}

void AssistantService::Serve(QTcpSocket* peer) {
    const auto conversation = std::make_shared<Conversation>(
        Conversation::Options{},
        [peer](const WireMessage& message) { peer->write(ChatFrames::ToFrame(message.ToUtf8())); },
        [peer] { peer->disconnectFromHost(); });
    connect(peer, &QTcpSocket::readyRead, peer, [peer, conversation, frames = ChatFrames()]() mutable {
        try {
            frames.Add(peer->readAll());
            while (const std::optional<QByteArray> json = frames.Take())
                conversation->Handle(*json);
        } catch (const Assistant::DataFormatError&) {
            peer->abort();
        }
    });
    connect(peer, &QTcpSocket::disconnected, peer, &QObject::deleteLater);
}

} // namespace Dravelin::Local
