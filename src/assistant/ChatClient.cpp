#include "assistant/ChatClient.h"

#include "core/Log.h"
#include "protocol/assistant/MessageInputValidator.h"

#include <QPointer>

namespace Dravelin::Assistant {

ChatClient::Session::~Session() {
    for (const Outgoing& outgoing : unwritten)
        outgoing.written.TrySet(false);
}

ChatClient::~ChatClient() {
    if (m_session)
        Log::Info("Assistant", "Link: ended");
}

Completion<bool> ChatClient::SendMessageAsync(const QString& text) {
    Completion<bool> written;
    if (const QString refusal = RefusalOf(text); !refusal.isEmpty()) {
        ReportError(refusal);
        written.TrySet(false);
        return written;
    }
    WireMessage message = WireMessage::Request("message");
    message.text = text;
    m_session->unanswered.insert(message.requestId);
    Write(std::move(message), written);
    return written;
}

QString ChatClient::RefusalOf(const QString& text) {
    QString error;
    int characters = 0;
    if (!MessageInputValidator::TryValidate(text, error))
        return error;
    if (!IsSessionReady())
        return "لطفاً تا برقراری اتصال و دریافت خوشامد صبر کنید.";
    if (MessageInputValidator::TryCountCharacters(text, characters);
        characters > m_session->welcome.maxMessageCharacters)
        return "طول پیام از سقف مجاز این سرور بیشتر است.";
    if (size_t(m_session->unanswered.size()) >= MostUnanswered)
        return "پاسخ پیام‌های قبلی هنوز نرسیده است؛ کمی صبر کنید یا دوباره متصل شوید.";
    if (const qint64 wait = m_session->rate.Reserve())
        return QString("تعداد پیام‌ها زیاد است؛ لطفاً %1 ثانیه صبر کنید.")
            .arg((wait + 999) / 1000);
    return {};
}

void ChatClient::DisconnectAsync() {
    if (m_session)
        EndSession("اتصال توسط کلاینت قطع شد.");
}

void ChatClient::Post(Action action) {
    m_dispatch([self = QPointer(this), generation = m_generation, action = std::move(action)] {
        if (self && self->m_generation == generation)
            action();
    });
}

void ChatClient::PostWanted(Action action) {
    Post([isWanted = m_session->isWanted, action = std::move(action)] {
        if (*isWanted)
            action();
    });
}

void ChatClient::BeginTraffic(const WireMessage& welcome) {
    Log::Info("Assistant", "Link: accepted");
    m_session->welcome = welcome;
    m_session->isReady = true;
    m_session->rate.SetLimits(welcome.rateLimitMessages, welcome.rateLimitWindowSeconds);
    AwaitMessage(LongestSilenceSeconds);
    PingIn(welcome.heartbeatSeconds);
}

void ChatClient::AwaitMessage(double seconds) {
    m_session->silence.Start(seconds, [this] { Fail(Failure::Reading, "مهلت ارتباط تمام شد."); });
}

void ChatClient::Write(WireMessage message, Completion<bool> written) {
    m_session->channel->Send(Encode(message.ToUtf8()));
    m_session->unwritten.push_back({std::move(message), std::move(written)});
}

void ChatClient::HandleSent() {
    const Session::Outgoing outgoing = std::move(m_session->unwritten.front());
    m_session->unwritten.pop_front();
    outgoing.written.TrySet(true);
    if (outgoing.message.type == "message")
        PostWanted([this, message = outgoing.message] { emit MessageSent(message); });
}

void ChatClient::HandleReceived(const QByteArray& json) {
    try {
        const WireMessage message = WireMessage::FromUtf8(json);
        if (message.version != WireMessage::Version || message.type.isEmpty())
            throw DataFormatError("نسخه یا قالب پیام سرور معتبر نیست.");
        HandleMessage(message);
    } catch (const std::runtime_error& error) {
        Fail(Failure::Reading, QString::fromUtf8(error.what()));
    }
}

void ChatClient::HandleMessage(const WireMessage& message) {
    const QString& type = message.type;
    if (!IsKnown(type))
        throw DataFormatError("نوع پیام سرور ناشناخته است.");
    const bool isOfSession = IsSessionReady() && message.sessionId == m_session->welcome.sessionId;
    if (type == "error" && !message.sessionId.isEmpty() && !isOfSession)
        throw DataFormatError("خطا متعلق به سشن جاری نیست.");
    if (type != "error" && !isOfSession)
        throw DataFormatError("پیام متعلق به سشن جاری نیست.");
    if (type == "reply" && message.requestId.isEmpty())
        throw DataFormatError("شناسه پاسخ معتبر نیست.");
    if (type == "image")
        ValidateImage(message);

    if (IsSessionReady())
        AwaitMessage(LongestSilenceSeconds);
    if (type == "error" && message.code == "rate_limited")
        m_session->rate.Block(message.retryAfterSeconds);
    if (type == "reply" || type == "error")
        m_session->unanswered.remove(message.requestId);
    if (type != "pong")
        PostWanted([this, message] { emit MessageReceived(message); });
    if ((type == "pong" || type == "error") && !message.requestId.isEmpty() && message.requestId == m_session->pingId)
        HandlePingAnswer(message);
}

void ChatClient::Ping() {
    if (const qint64 wait = m_session->rate.Reserve())
        return PingIn(double(wait) / 1000);
    WireMessage ping = WireMessage::Request("ping");
    m_session->pingId = ping.requestId;
    Write(std::move(ping));
    m_session->pong.Start([this] { Fail(Failure::Ping, "مهلت ارتباط تمام شد."); });
}

void ChatClient::HandlePingAnswer(const WireMessage& answer) {
    m_session->pingId.clear();
    m_session->pong.Stop();
    if (answer.type == "pong")
        PingIn(m_session->welcome.heartbeatSeconds);
    else if (answer.code == "rate_limited")
        Ping();
    else
        Fail(Failure::Ping, "سرور درخواست بررسی اتصال را نپذیرفت.");
}

void ChatClient::Fail(const QString& reason) {
    ReportError(reason);
    EndSession(reason);
}

void ChatClient::EndSession(const QString& reason) {
    Log::Info("Assistant", "Link: ended");
    const std::unique_ptr<Session> ended = std::move(m_session);
    Post([this, reason] { emit Disconnected(reason); });
}

} // namespace Dravelin::Assistant
