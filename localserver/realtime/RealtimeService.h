#pragma once

#include "core/Time.h"
#include "localserver/realtime/MessageArchive.h"
#include "realtime/protocol/RealtimeEnvelope.h"

#include <QHash>
#include <QObject>

class QWebSocket;
class QWebSocketServer;

namespace Dravelin::Local {

class Services;

/// The messaging service, on a secure WebSocket. It signs in by the backend's tokens.
class RealtimeService : public QObject {
    Q_OBJECT

public:
    /// What becomes of a request.
    enum class Fate {
        Answered,
        /// It is carried out, and nobody hears of it.
        Unanswered,
        /// The same, and the link ends.
        Cut,
        Ignored,
        /// The answer cannot be read.
        Garbled,
        RateLimited,
        Busy,
        /// For the two logs of changes.
        CursorStale,
    };

    explicit RealtimeService(Services& services);
    ~RealtimeService() override;

    const QString& Address() const { return m_address; }
    /// Cuts every link, without a goodbye.
    void BreakLinks();
    /// From now on nothing leaves on the links that there are. New ones work.
    void Freeze();
    /// What a user is answered who has no device.
    template <class Request>
    typename Request::Answer Ask(qint64 userId, const Request& request) {
        Link link{.userId = userId};
        return Realtime::DeserializePayload<typename Request::Answer>(
            m_answers[Request::Type](link, Realtime::SerializePayload(request)));
    }
    /// Tells both users once more what they may do, if they have a conversation.
    void PermissionsChanged(qint64 userId, qint64 peerId);

    MessageArchive archive;
    /// Asked for each request after the sign-in.
    std::function<Fate(Realtime::RealtimeMessageType)> judge;
    /// Whether the first may write to the second.
    std::function<bool(qint64, qint64)> mayWrite;
    /// Empty for who does not exist. By default the accounts are asked.
    std::function<QString(qint64)> nameOf;

signals:
    /// A message for the first time.
    void accepted(const Dravelin::Realtime::DirectMessageReceived& message);

private:
    struct Link {
        QWebSocket* socket = nullptr;
        qint64 userId = 0;
        bool isFrozen = false;
    };
    using Answer = std::function<QByteArray(Link&, const QByteArray&)>;

    template <class Request>
    void On(std::function<typename Request::Answer(Link&, const Request&)> answer);
    void OnMessages();
    void OnConversations();

    void Serve(QWebSocket* socket);
    void Receive(Link& link, const QByteArray& bytes);
    void Send(Link& link, Realtime::RealtimeMessageType type, const QByteArray& payload,
              const std::optional<QString>& requestId = {});
    template <class Record>
    void Push(qint64 userId, Realtime::RealtimeMessageType type, const Record& record, const Link* except = nullptr);

    Realtime::ConversationSummary SummaryFor(qint64 userId, MessageArchive::Conversation& conversation);
    Realtime::ConversationStateChangeItem PermissionsFor(qint64 userId, MessageArchive::Conversation& conversation);
    void Save();

    Services& m_services;
    QString m_address;
    QHash<QWebSocket*, std::shared_ptr<Link>> m_links;
    QHash<Realtime::RealtimeMessageType, Answer> m_answers;
    /// Its sockets tell their end to the links.
    std::unique_ptr<QWebSocketServer> m_server;
};

} // namespace Dravelin::Local
