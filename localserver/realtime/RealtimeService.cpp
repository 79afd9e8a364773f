#include "localserver/realtime/RealtimeService.h"

#include "localserver/service/Services.h"
#include "realtime/client/RealtimeErrors.h"

#include <QSslConfiguration>
#include <QWebSocket>
#include <QWebSocketServer>

namespace Dravelin::Local {

using namespace Realtime;
using Conversation = MessageArchive::Conversation;

namespace {

constexpr int MaxPayloadBytes = 65536;
/// In a test the server shares its thread, and may itself be the one who is late.
constexpr int HandshakeMilliseconds = 120'000;

struct Listener : QWebSocketServer {
    using QWebSocketServer::QWebSocketServer;
    quint16 Port() const { return serverPort(); }
};

qint64 UnixMs() {
    return Time::UtcNow().toMSecsSinceEpoch();
}

[[noreturn]] void Refuse(const QString& code, bool retryable = false) {
    throw RealtimeProtocolErrorException({.Code = code, .Retryable = retryable});
}

/// The entries after an id, in a page.
template <class Item, class Id>
std::pair<QList<Item>, bool> PageAfter(const QList<Item>& items, Id Item::* id, qint64 after, int limit) {
    const auto first = std::ranges::upper_bound(items, after, {}, id);
    const qsizetype left = items.end() - first;
    return {items.mid(first - items.begin(), limit), left > limit};
}

} // namespace

RealtimeService::RealtimeService(Services& services) : m_services(services) {
    nameOf = [&accounts = services.Accounts()](qint64 userId) {
        const Account* account = accounts.ById(int(userId));
        return account ? account->profile.DisplayName : QString();
    };
    // The packed form is far shorter, and has the payloads as they are.
    QString packed;
    services.State().Read("realtime", packed);
    if (!packed.isEmpty())
        archive = DeserializePayload<MessageArchive>(QByteArray::fromBase64(packed.toLatin1()));
    services.State().Write("realtime",
                           [this] { return Json(QString::fromLatin1(SerializePayload(archive).toBase64())); });

    QSslConfiguration tls;
    tls.setLocalCertificate(services.ServerCertificate().certificate);
    tls.setPrivateKey(services.ServerCertificate().key);
    auto server = services.OnKeptPort("realtime", [&](quint16 port) {
        auto made = std::make_unique<Listener>("realtime", QWebSocketServer::SecureMode);
        made->setSslConfiguration(tls);
        made->setHandshakeTimeout(HandshakeMilliseconds);
        if (!made->listen(QHostAddress::LocalHost, port))
            throw std::runtime_error("The messaging service cannot listen.");
        return made;
    });
    m_address = QString("wss://127.0.0.1:%1/ws").arg(server->Port());
    services.clientSettings["privateChat"] = {{"ServerUrl", m_address}, {"PinnedPublicKeyHashes", {services.Pin()}}};
    connect(server.get(), &QWebSocketServer::newConnection, this, [this] {
        while (QWebSocket* socket = m_server->nextPendingConnection())
            Serve(socket);
    });
    m_server = std::move(server);
    OnMessages();
    OnConversations();
}

RealtimeService::~RealtimeService() {
    // One that broke during its handshake never tells that it has ended.
    qDeleteAll(m_links.keys());
}

void RealtimeService::BreakLinks() {
    for (QWebSocket* socket : m_links.keys())
        socket->abort();
}

void RealtimeService::Freeze() {
    for (const auto& link : std::as_const(m_links))
        link->isFrozen = true;
}

void RealtimeService::Serve(QWebSocket* socket) {
    const auto link = std::make_shared<Link>(Link{socket});
    m_links[socket] = link;
    connect(socket, &QWebSocket::binaryMessageReceived, this,
            [this, link](const QByteArray& bytes) { Receive(*link, bytes); });
    connect(socket, &QWebSocket::textMessageReceived, socket, [socket] { socket->close(); });
    connect(socket, &QWebSocket::disconnected, this, [this, socket] {
        m_links.remove(socket);
        socket->deleteLater();
    });
}

void RealtimeService::Receive(Link& link, const QByteArray& bytes) {
    RealtimeEnvelope request;
    try {
        request = DeserializeEnvelope(bytes);
    } catch (const DecodeError&) {
        return link.socket->close();
    }
    const bool isSigningIn = request.Type == AuthRequest::Type;
    const Fate fate = judge && !isSigningIn ? judge(request.Type) : Fate::Answered;
    if (fate == Fate::Ignored)
        return;
    if (fate == Fate::Garbled)
        return Send(link, RealtimeMessageType::Error, "?", request.RequestId);
    try {
        if (isSigningIn == (link.userId > 0))
            Refuse(isSigningIn ? ErrorCodes::BadRequest : ErrorCodes::AuthRequired);
        if (fate == Fate::RateLimited || fate == Fate::Busy)
            Refuse(fate == Fate::Busy ? ErrorCodes::ServerBusy : ErrorCodes::RateLimited, true);
        const auto answer = m_answers.constFind(request.Type);
        if (answer == m_answers.constEnd())
            Refuse(ErrorCodes::UnsupportedMessageType);
        QByteArray result = (*answer)(link, request.Payload);
        if (fate == Fate::CursorStale && request.Type == ConversationChangesRequest::Type) {
            auto page = DeserializePayload<ConversationChangesResult>(result);
            page.Changes.clear();
            page.IsCursorStale = true;
            result = SerializePayload(page);
        } else if (fate == Fate::CursorStale && request.Type == ConversationStateChangesRequest::Type) {
            result = SerializePayload(ConversationStateChangesResult{.IsCursorStale = true});
        }
        if (fate == Fate::Cut)
            return link.socket->abort();
        if (fate != Fate::Unanswered)
            Send(link, RealtimeMessageType(qToUnderlying(request.Type) + 1), result, request.RequestId);
    } catch (const RealtimeProtocolErrorException& refusal) {
        ErrorResponse error = refusal.Error;
        error.RequestId = request.RequestId;
        Send(link, RealtimeMessageType::Error, SerializePayload(error), request.RequestId);
    } catch (const DecodeError&) {
        link.socket->close();
    }
}

void RealtimeService::Send(Link& link, RealtimeMessageType type, const QByteArray& payload,
                           const std::optional<QString>& requestId) {
    if (!link.isFrozen)
        link.socket->sendBinaryMessage(SerializeEnvelope(
            RealtimeEnvelope{.Type = type, .RequestId = requestId, .TimestampUnixMs = UnixMs(), .Payload = payload}));
}

template <class Record>
void RealtimeService::Push(qint64 userId, RealtimeMessageType type, const Record& record, const Link* except) {
    for (const auto& link : std::as_const(m_links)) {
        if (link->userId == userId && link.get() != except)
            Send(*link, type, SerializePayload(record));
    }
}

template <class Request>
void RealtimeService::On(std::function<typename Request::Answer(Link&, const Request&)> answer) {
    m_answers[Request::Type] = [answer](Link& link, const QByteArray& payload) {
        return SerializePayload(answer(link, DeserializePayload<Request>(payload)));
    };
}

void RealtimeService::Save() {
    m_services.Accounts().Save();
}

ConversationStateChangeItem RealtimeService::PermissionsFor(qint64 userId, Conversation& conversation) {
    return {.ChangeType = RealtimeMessageType::ConversationPermissionsChangedReceived,
            .ConversationId = conversation.id,
            .OccurredAtUnixMs = UnixMs(),
            .CanSend = !mayWrite || mayWrite(userId, conversation.PeerOf(userId).userId),
            .CanRead = true,
            .PermissionRevision = conversation.SideOf(userId).permissionRevision};
}

void RealtimeService::PermissionsChanged(qint64 userId, qint64 peerId) {
    Conversation* const conversation = archive.FindBetween(userId, peerId);
    if (!conversation)
        return;
    for (MessageArchive::Side& side : conversation->sides) {
        ++side.permissionRevision;
        archive.LogState(side.userId, PermissionsFor(side.userId, *conversation));
        Push(side.userId, RealtimeMessageType::ConversationPermissionsChangedReceived,
             archive.StateChangesOf(side.userId).last());
    }
    Save();
}

ConversationSummary RealtimeService::SummaryFor(qint64 userId, Conversation& conversation) {
    const MessageArchive::Side& side = conversation.SideOf(userId);
    const qint64 peerId = conversation.PeerOf(userId).userId;
    const ConversationStateChangeItem permissions = PermissionsFor(userId, conversation);
    ConversationSummary summary{.ConversationId = conversation.id,
                                .Type = ConversationSummary::Direct,
                                .Status = 1,
                                .PeerUserId = peerId,
                                .LastMessageSequence = conversation.LastSequence(),
                                .LastReadSequence = side.readThrough,
                                .CanSend = permissions.CanSend,
                                .CanRead = permissions.CanRead,
                                .RetentionMode = 1,
                                .PermissionRevision = permissions.PermissionRevision,
                                .DisplayName = nameOf(peerId),
                                .DisplayNameRevision = 1,
                                .UnreadCount = conversation.UnreadOf(side),
                                .UnreadRevision = side.unreadRevision};
    if (!conversation.entries.isEmpty())
        summary.LastActivityUnixMs = conversation.entries.last().message.ServerTimestampUnixMs;
    return summary;
}

void RealtimeService::OnConversations() {
    On<AuthRequest>([this](Link& link, const AuthRequest& request) {
        AccountStore& accounts = m_services.Accounts();
        const Account* account = request.Username.isEmpty() ? accounts.ByToken(request.Token)
                                                            : accounts.Authenticate(request.Username, request.Token);
        if (!account)
            Refuse(ErrorCodes::AuthInvalid);
        link.userId = account->profile.ID;
        return AuthResult{.UserId = link.userId,
                          .SessionId = QUuid::createUuid().toString(QUuid::Id128),
                          .ServerTimeUnixMs = UnixMs(),
                          .HeartbeatIntervalSeconds = 20,
                          .MaxPayloadBytes = MaxPayloadBytes};
    });
    On<PingMessage>([](Link&, const PingMessage& ping) { return PongMessage{ping.ClientTimeUnixMs, UnixMs()}; });
    On<ConversationEnsureRequest>([this](Link& link, const ConversationEnsureRequest& request) {
        if (request.TargetUserId == link.userId || nameOf(request.TargetUserId).isEmpty() ||
            (mayWrite && !mayWrite(link.userId, request.TargetUserId)))
            Refuse(ErrorCodes::ConversationNotAllowed);
        const qsizetype before = archive.conversations.size();
        const ConversationSummary summary = SummaryFor(link.userId, archive.Between(link.userId, request.TargetUserId));
        const bool isNew = archive.conversations.size() > before;
        if (isNew)
            Save();
        return ConversationEnsureResult{.ConversationId = summary.ConversationId,
                                        .PeerUserId = summary.PeerUserId,
                                        .LastMessageSequence = summary.LastMessageSequence,
                                        .LastReadSequence = summary.LastReadSequence,
                                        .IsNew = isNew,
                                        .CanSend = summary.CanSend,
                                        .CanRead = summary.CanRead,
                                        .Status = summary.Status,
                                        .RetentionMode = summary.RetentionMode,
                                        .LastActivityUnixMs = summary.LastActivityUnixMs,
                                        .PermissionRevision = summary.PermissionRevision,
                                        .DisplayName = summary.DisplayName,
                                        .DisplayNameRevision = summary.DisplayNameRevision,
                                        .UnreadCount = summary.UnreadCount,
                                        .UnreadRevision = summary.UnreadRevision};
    });
    On<ConversationListRequest>([this](Link& link, const ConversationListRequest& request) {
        const std::pair before(request.BeforeActivityUnixMs, request.BeforeConversationId);
        ConversationListResult page;
        for (Conversation* conversation : archive.ListOf(link.userId)) {
            const ConversationSummary summary = SummaryFor(link.userId, *conversation);
            if (before.first && std::pair(summary.LastActivityUnixMs, std::optional(summary.ConversationId)) >= before)
                continue;
            page.HasMore = page.Conversations.size() == request.Limit;
            if (page.HasMore)
                break;
            page.Conversations.append(summary);
        }
        return page;
    });
    On<ConversationHistoryRequest>([this](Link& link, const ConversationHistoryRequest& request) {
        Conversation& conversation = archive.Find(request.ConversationId, link.userId);
        const ConversationSummary summary = SummaryFor(link.userId, conversation);
        const qint64 end = std::min(conversation.LastSequence(),
                                    request.BeforeSequence.value_or(std::numeric_limits<qint64>::max()) - 1);
        const qint64 first = std::max(conversation.SideOf(link.userId).archivedThrough, end - request.Limit);
        ConversationHistoryResult page{.ConversationId = conversation.id,
                                       .HasMore = first > conversation.SideOf(link.userId).archivedThrough,
                                       .LastMessageSequence = summary.LastMessageSequence,
                                       .LastReadSequence = summary.LastReadSequence,
                                       .OldestAvailableSequence = 1,
                                       .DisplayName = summary.DisplayName,
                                       .DisplayNameRevision = summary.DisplayNameRevision,
                                       .UnreadCount = summary.UnreadCount,
                                       .UnreadRevision = summary.UnreadRevision};
        for (qint64 index = first; index < end; ++index)
            page.Messages.append(conversation.entries[index].message);
        return page;
    });
    On<ConversationChangesRequest>([this](Link& link, const ConversationChangesRequest& request) {
        Conversation& conversation = archive.Find(request.ConversationId, link.userId);
        const MessageArchive::Side& side = conversation.SideOf(link.userId);
        const auto [changes, hasMore] =
            PageAfter(conversation.changes, &ConversationChangeItem::ChangeId, request.AfterChangeId, request.Limit);
        return ConversationChangesResult{.ConversationId = conversation.id,
                                         .Changes = changes,
                                         .HasMore = hasMore,
                                         .LastChangeId =
                                             changes.isEmpty() ? request.AfterChangeId : changes.last().ChangeId,
                                         .OldestAvailableChangeId = 1,
                                         .LatestAvailableChangeId = conversation.changes.size(),
                                         .UnreadCount = conversation.UnreadOf(side),
                                         .UnreadRevision = side.unreadRevision};
    });
    On<ConversationStateChangesRequest>([this](Link& link, const ConversationStateChangesRequest& request) {
        const QList<ConversationStateChangeItem>& log = archive.StateChangesOf(link.userId);
        const auto [changes, hasMore] =
            PageAfter(log, &ConversationStateChangeItem::StateChangeId, request.AfterStateChangeId, request.Limit);
        return ConversationStateChangesResult{.Changes = changes,
                                              .OldestAvailableStateChangeId = 1,
                                              .LatestAvailableStateChangeId = log.size(),
                                              .HasMore = hasMore};
    });
    On<ConversationArchiveRequest>([this](Link& link, const ConversationArchiveRequest& request) {
        Conversation& conversation = archive.Find(request.ConversationId, link.userId);
        MessageArchive::Side& side = conversation.SideOf(link.userId);
        const bool isNew = std::exchange(side.archivedThrough, conversation.LastSequence()) != side.archivedThrough;
        ++side.unreadRevision;
        const ConversationArchivedReceived news{conversation.id, side.archivedThrough, UnixMs(),
                                                conversation.UnreadOf(side), side.unreadRevision};
        archive.LogState(link.userId, {.ChangeType = RealtimeMessageType::ConversationArchivedReceived,
                                       .ConversationId = conversation.id,
                                       .ArchivedThroughSequence = side.archivedThrough,
                                       .OccurredAtUnixMs = news.ArchivedAtUnixMs});
        Push(link.userId, RealtimeMessageType::ConversationArchivedReceived, news, &link);
        Save();
        return ConversationArchiveResult{news.ConversationId,   news.ArchivedThroughSequence,
                                         news.ArchivedAtUnixMs, isNew,
                                         news.UnreadCount,      news.UnreadRevision};
    });
}

void RealtimeService::OnMessages() {
    On<DirectSendRequest>([this](Link& link, const DirectSendRequest& request) {
        Conversation& conversation = archive.Find(request.ConversationId, link.userId);
        const qint64 peerId = conversation.PeerOf(link.userId).userId;
        const bool isKnown = std::ranges::any_of(conversation.entries, [&](const MessageArchive::Entry& entry) {
            return entry.clientMessageId == request.ClientMessageId && entry.message.SenderUserId == link.userId;
        });
        // Whatever has changed since, what was accepted once stays so.
        if (!isKnown && mayWrite && !mayWrite(link.userId, peerId))
            Refuse(ErrorCodes::ConversationNotAllowed);
        if (request.Payload.size() > MaxPayloadBytes)
            Refuse(ErrorCodes::MessageTooLarge);
        const auto [entry, isDuplicate] = archive.Add(conversation, link.userId, request);
        const DirectMessageReceived accepted = entry->message;
        if (!isDuplicate) {
            MessageArchive::Side& peer = conversation.PeerOf(link.userId);
            ++peer.unreadRevision;
            Save();
            DirectMessageReceived message = accepted;
            message.UnreadCount = conversation.UnreadOf(peer);
            message.UnreadRevision = peer.unreadRevision;
            Push(peerId, RealtimeMessageType::DirectMessageReceived, message);
            DirectMessageReceived mirror = accepted;
            mirror.DeliveryId = 0;
            Push(link.userId, RealtimeMessageType::DirectMessageReceived, mirror, &link);
            emit this->accepted(accepted);
        }
        // A duplicate is told the first acceptance, also of a message that was edited since.
        constexpr int firstVersion = 1;
        return DirectSendAccepted{conversation.id,
                                  accepted.MessageId,
                                  accepted.ConversationSequence,
                                  request.ClientMessageId,
                                  accepted.ServerTimestampUnixMs,
                                  isDuplicate,
                                  firstVersion};
    });
    On<SyncPendingRequest>([this](Link& link, const SyncPendingRequest& request) {
        const QList<DirectMessageReceived> pending = archive.PendingOf(link.userId);
        return SyncPendingResult{pending.mid(0, request.Limit), pending.size() > request.Limit};
    });
    On<DeliveryAckRequest>([this](Link& link, const DeliveryAckRequest& request) {
        for (Conversation& conversation : archive.conversations) {
            for (MessageArchive::Entry& entry : conversation.entries) {
                const DirectMessageReceived& message = entry.message;
                if (message.DeliveryId != request.DeliveryId || message.RecipientUserId != link.userId)
                    continue;
                const bool isNew = !std::exchange(entry.isDelivered, true);
                if (isNew) {
                    Save();
                    Push(message.SenderUserId, RealtimeMessageType::DeliveryReceiptReceived,
                         DeliveryReceiptReceived{conversation.id, message.MessageId, link.userId, UnixMs()});
                }
                return DeliveryAckResult{request.DeliveryId, request.MessageId, isNew, UnixMs()};
            }
        }
        Refuse(ErrorCodes::DeliveryNotFound);
    });
    On<ReadUpToRequest>([this](Link& link, const ReadUpToRequest& request) {
        Conversation& conversation = archive.Find(request.ConversationId, link.userId);
        MessageArchive::Side& side = conversation.SideOf(link.userId);
        if (request.UpToSequence < 1 || request.UpToSequence > conversation.LastSequence())
            Refuse(ErrorCodes::ReadSequenceOutOfRange);
        const bool isNew = request.UpToSequence > side.readThrough;
        if (isNew) {
            side.readThrough = request.UpToSequence;
            ++side.unreadRevision;
            ReadReceiptReceived receipt{conversation.id, link.userId, side.readThrough, UnixMs()};
            conversation.Log({.ChangeType = RealtimeMessageType::ReadReceiptReceived, .ReadReceipt = receipt});
            Save();
            Push(conversation.PeerOf(link.userId).userId, RealtimeMessageType::ReadReceiptReceived, receipt);
            receipt.UnreadCount = conversation.UnreadOf(side);
            receipt.UnreadRevision = side.unreadRevision;
            Push(link.userId, RealtimeMessageType::ReadReceiptReceived, receipt, &link);
        }
        return ReadUpToResult{conversation.id,    side.readThrough, isNew, UnixMs(), conversation.UnreadOf(side),
                              side.unreadRevision};
    });
    On<MessageEditRequest>([this](Link& link, const MessageEditRequest& request) {
        DirectMessageReceived& message =
            archive.FindMessage(request.ConversationId, request.MessageId, link.userId).message;
        if (message.SenderUserId != link.userId)
            Refuse(ErrorCodes::MessageEditNotAllowed);
        if (message.DeletedAtUnixMs)
            Refuse(ErrorCodes::MessageAlreadyDeleted);
        if (message.Version != request.ExpectedVersion)
            Refuse(ErrorCodes::MessageVersionConflict);
        message.ContentType = request.NewContentType;
        message.Payload = request.NewPayload;
        message.EditedAtUnixMs = UnixMs();
        ++message.Version;
        const MessageEditedReceived edit{
            message.ConversationId, message.MessageId, message.ConversationSequence, link.userId, message.Version,
            message.ContentType,    message.Payload,   *message.EditedAtUnixMs};
        archive.Find(request.ConversationId, link.userId)
            .Log({.ChangeType = RealtimeMessageType::MessageEditedReceived, .MessageEdited = edit});
        Save();
        for (const qint64 userId : {message.SenderUserId, message.RecipientUserId})
            Push(userId, RealtimeMessageType::MessageEditedReceived, edit, &link);
        return MessageEditResult{message.ConversationId, message.MessageId, message.Version, *message.EditedAtUnixMs};
    });
    On<MessageDeleteRequest>([this](Link& link, const MessageDeleteRequest& request) {
        DirectMessageReceived& message =
            archive.FindMessage(request.ConversationId, request.MessageId, link.userId).message;
        if (message.SenderUserId != link.userId)
            Refuse(ErrorCodes::MessageDeleteNotAllowed);
        if (message.DeletedAtUnixMs)
            Refuse(ErrorCodes::MessageAlreadyDeleted);
        if (message.Version != request.ExpectedVersion)
            Refuse(ErrorCodes::MessageVersionConflict);
        message.Payload.clear();
        message.DeletedAtUnixMs = UnixMs();
        message.DeletedByUserId = link.userId;
        ++message.Version;
        Conversation& conversation = archive.Find(request.ConversationId, link.userId);
        MessageDeletedReceived deletion{
            message.ConversationId, message.MessageId,       message.ConversationSequence, link.userId,
            message.Version,        *message.DeletedAtUnixMs};
        conversation.Log({.ChangeType = RealtimeMessageType::MessageDeletedReceived, .MessageDeleted = deletion});
        MessageArchive::Side& peer = conversation.PeerOf(link.userId);
        ++peer.unreadRevision;
        Save();
        Push(link.userId, RealtimeMessageType::MessageDeletedReceived, deletion, &link);
        deletion.UnreadCount = conversation.UnreadOf(peer);
        deletion.UnreadRevision = peer.unreadRevision;
        Push(peer.userId, RealtimeMessageType::MessageDeletedReceived, deletion);
        return MessageDeleteResult{message.ConversationId, message.MessageId, message.Version,
                                   *message.DeletedAtUnixMs};
    });
}

} // namespace Dravelin::Local
