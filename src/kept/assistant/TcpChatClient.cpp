#include "kept/assistant/TcpChatClient.h"

#include "transport/link/ByteStream.h"

namespace Dravelin::Assistant {
namespace {

constexpr double ConnectSeconds = 10;
constexpr double WelcomeSeconds = 15;
constexpr double FrameSeconds = 15;

QString ConnectFailure(const QString& detail) {
    return "اتصال به سرور برقرار نشد: " + detail;
}

} // namespace

void TcpChatClient::ConnectAsync(const QString& host, int port) {
    if (host.trimmed().isEmpty() || port < 1 || port > 65535)
        return ReportError("آدرس یا پورت سرور معتبر نیست.");
    if (m_session)
        return ReportError("اتصال برقرار است یا اتصال قبلی هنوز در حال برقراری است.");
    BeginAttempt();
    m_isConnected = false;
    m_frames = {};
    m_session = std::make_unique<Session>();
    m_session->silence.Start(ConnectSeconds, [this] { Fail(ConnectFailure("مهلت ارتباط تمام شد.")); });
    m_session->channel =
        OpenByteStream(host, quint16(port), [this](const MessageChannel::Event& event) { HandleEvent(event); });
}

void TcpChatClient::HandleEvent(const MessageChannel::Event& event) {
    switch (event.kind) {
    case MessageChannel::Event::Connected:
        m_isConnected = true;
        Post([this] { emit Connected(); });
        return AwaitMessage(WelcomeSeconds);
    case MessageChannel::Event::Received: return HandleBytes(event.message);
    case MessageChannel::Event::Sent: return HandleSent();
    case MessageChannel::Event::Closed:
        return m_frames.HasPart() ? Fail(Failure::Reading, "بسته ناقص دریافت شد.") : EndSession("سرور اتصال را بست.");
    case MessageChannel::Event::Failed:
        return m_isConnected ? Fail(Failure::Reading, event.error) : Fail(ConnectFailure(event.error));
    }
}

void TcpChatClient::HandleBytes(const QByteArray& bytes) {
    const bool hadPart = m_frames.HasPart();
    bool hasTaken = false;
    m_frames.Add(bytes);
    try {
        while (const std::optional<QByteArray> json = m_frames.Take()) {
            hasTaken = true;
            HandleReceived(*json);
            if (!m_session)
                return;
        }
    } catch (const DataFormatError& error) {
        return Fail(Failure::Reading, QString::fromUtf8(error.what()));
    }
    if (!m_frames.HasPart())
        AwaitMessage(IsSessionReady() ? LongestSilenceSeconds : WelcomeSeconds);
    else if (hasTaken || !hadPart)
        m_session->silence.Start(FrameSeconds, [this] { Fail(Failure::Reading, "مهلت دریافت بسته تمام شد."); });
}

void TcpChatClient::HandleMessage(const WireMessage& message) {
    if (message.type != "welcome")
        return ChatClient::HandleMessage(message);
    if (IsSessionReady())
        throw DataFormatError("اطلاعات شروع سشن معتبر نیست.");
    ValidateWelcome(message, Greeting::Optional);
    BeginTraffic(message);
    Post([this, message] { emit SessionStarted(message); });
    Post([this, message] { emit MessageReceived(message); });
}

QString TcpChatClient::TextOf(Failure failure, const QString& detail) const {
    return (failure == Failure::Ping ? "بررسی اتصال ناموفق بود: " : "ارتباط با سرور ناموفق بود: ") + detail;
}

} // namespace Dravelin::Assistant
