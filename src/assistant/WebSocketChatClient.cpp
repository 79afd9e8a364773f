#include "assistant/WebSocketChatClient.h"

#include "core/Loopback.h"
#include "transport/websocket/WebSocket.h"

#include <QUrl>

namespace Dravelin::Assistant {
namespace {

constexpr double ConnectSeconds = 10;

} // namespace

struct WebSocketChatClient::Candidate {
    QString address;
    std::unique_ptr<MessageChannel> channel;
    /// The time limit of the present step: connecting, the welcome, or the identification.
    Deadline deadline;
    RateLimit rate;
    std::optional<WireMessage> welcome;
    QString identifyId;
    QList<WireMessage> images;
};

struct WebSocketChatClient::Attempt {
    ~Attempt() { decided.TrySet(); }

    std::vector<std::shared_ptr<Candidate>> candidates;
    Completion<> decided;
};

WebSocketChatClient::WebSocketChatClient(Dispatch dispatch, Options options)
    : ChatClient(std::move(dispatch)), m_options(std::move(options)) {}

WebSocketChatClient::~WebSocketChatClient() = default;

Completion<> WebSocketChatClient::ConnectAsync(const QStringList& endpoints) {
    Completion<> decided;
    try {
        const QStringList addresses = CheckedAddresses(endpoints);
        if (m_attempt || m_session)
            throw DataFormatError("اتصال برقرار است یا اتصال قبلی هنوز در حال برقراری است.");
        BeginAttempt();
        m_attempt = std::make_unique<Attempt>();
        m_attempt->decided = decided;
        for (const QString& address : addresses)
            Probe(address);
    } catch (const DataFormatError& error) {
        ReportError(QString::fromUtf8(error.what()));
        decided.TrySet();
    }
    return decided;
}

void WebSocketChatClient::DisconnectAsync() {
    if (m_session)
        *m_session->isWanted = false;
    if (m_attempt) {
        m_attempt.reset();
        EndSession("اتصال توسط کلاینت قطع شد.");
    }
    ChatClient::DisconnectAsync();
}

QStringList WebSocketChatClient::CheckedAddresses(const QStringList& endpoints) const {
    QStringList addresses;
    for (const QString& endpoint : endpoints) {
        const QUrl url(endpoint, QUrl::StrictMode);
        const bool isSecure = url.scheme() == "wss" ||
                              (m_options.allowInsecureLoopback && url.scheme() == "ws" && IsLoopback(url.host()));
        if (!url.isValid() || url.host().isEmpty() || !isSecure || url.authority().contains('@') || url.hasFragment() ||
            addresses.size() == MostAddresses) {
            Log::Warning("Assistant", "An address that may not be used: " + AddressForLog(endpoint));
            throw DataFormatError("تنظیمات اتصال امن معتبر نیست.");
        }
        if (!addresses.contains(url.toString()))
            addresses += url.toString();
    }
    if (addresses.isEmpty())
        throw DataFormatError("تنظیمات اتصال امن موجود نیست.");
    return addresses;
}

void WebSocketChatClient::Probe(const QString& address) {
    const auto candidate = std::make_shared<Candidate>();
    candidate->address = address;
    m_attempt->candidates.push_back(candidate);
    candidate->deadline.Start([this, candidate = candidate.get()] { Drop(*candidate); }, Deadline::Answer::AtOnce,
                              ConnectSeconds);
    // The winner's connection outlives its candidate.
    candidate->channel = OpenWebSocket({.url = address,
                                        .maxMessageBytes = WireMessage::MaximumBytes,
                                        .certificateHandler = m_options.certificateHandler},
                                       [this, probing = std::weak_ptr(candidate)](const MessageChannel::Event& event) {
                                           if (const auto candidate = probing.lock())
                                               HandleCandidate(*candidate, event);
                                           else
                                               HandleSession(event);
                                       });
}

void WebSocketChatClient::HandleCandidate(Candidate& candidate, const MessageChannel::Event& event) {
    switch (event.kind) {
    case MessageChannel::Event::Connected: return candidate.deadline.Start([this, &candidate] { Drop(candidate); });
    case MessageChannel::Event::Received:
        try {
            const WireMessage message = WireMessage::FromUtf8(event.message);
            return candidate.welcome ? HandleIdentification(candidate, message) : HandleWelcome(candidate, message);
        } catch (const std::runtime_error& error) {
            return Drop(candidate, QString::fromUtf8(error.what()));
        }
    case MessageChannel::Event::Sent: return;
    case MessageChannel::Event::Closed: return Drop(candidate, "It ends the connection.");
    case MessageChannel::Event::Failed: return Drop(candidate, event.error);
    }
}

void WebSocketChatClient::HandleWelcome(Candidate& candidate, const WireMessage& welcome) {
    ValidateWelcome(welcome);
    candidate.welcome = welcome;
    std::erase_if(m_attempt->candidates, [&](const auto& other) { return other.get() != &candidate; });

    WireMessage identify = WireMessage::Request("identify");
    identify.username = m_credentials.Username();
    identify.token = m_credentials.Token();
    candidate.identifyId = identify.requestId;
    candidate.rate.Count();
    candidate.channel->Send(identify.ToUtf8());
    candidate.deadline.Start([this, &candidate] { Drop(candidate); });
}

void WebSocketChatClient::HandleIdentification(Candidate& candidate, const WireMessage& message) {
    if (message.version != WireMessage::Version || message.sessionId != candidate.welcome->sessionId)
        throw DataFormatError("پیام متعلق به سشن جاری نیست.");
    if (message.type == "identified" && message.requestId == candidate.identifyId)
        return Win(candidate);
    if (message.type != "image" || candidate.images.size() == MostInitialImages)
        throw DataFormatError("نوع پیام سرور ناشناخته است.");
    ValidateImage(message);
    candidate.images += message;
}

void WebSocketChatClient::Drop(Candidate& candidate, const QString& problem) {
    m_problems.Tell("Assistant", AddressForLog(candidate.address), problem);
    std::erase_if(m_attempt->candidates, [&](const auto& other) { return other.get() == &candidate; });
    if (!m_attempt->candidates.empty())
        return;
    m_attempt.reset();
    ReportError("اتصال به سرویس برقرار نشد؛ لطفاً کمی بعد دوباره تلاش کنید.");
    EndSession("اتصال به سرویس برقرار نشد.");
}

void WebSocketChatClient::Win(Candidate& candidate) {
    m_problems.Tell("Assistant", AddressForLog(candidate.address), {});
    m_session = std::make_unique<Session>();
    m_session->channel = std::move(candidate.channel);
    m_session->rate = std::move(candidate.rate);
    PostWanted([this] { emit Connected(); });
    PostWanted([this, welcome = *candidate.welcome] { emit SessionStarted(welcome); });
    for (const WireMessage& message : QList{*candidate.welcome} + candidate.images)
        PostWanted([this, message] { emit MessageReceived(message); });
    BeginTraffic(*candidate.welcome);
    m_attempt.reset();
}

void WebSocketChatClient::HandleSession(const MessageChannel::Event& event) {
    switch (event.kind) {
    case MessageChannel::Event::Connected: return;
    case MessageChannel::Event::Received: return HandleReceived(event.message);
    case MessageChannel::Event::Sent: return HandleSent();
    case MessageChannel::Event::Closed: return EndSession("سرور اتصال را بست.");
    case MessageChannel::Event::Failed: return Fail(Failure::Reading, event.error);
    }
}

QString WebSocketChatClient::TextOf(Failure failure, const QString&) const {
    return failure == Failure::Ping ? "بررسی اتصال ناموفق بود؛ لطفاً دوباره متصل شوید."
                                    : "ارتباط با سرویس قطع شد؛ لطفاً دوباره متصل شوید.";
}

} // namespace Dravelin::Assistant
