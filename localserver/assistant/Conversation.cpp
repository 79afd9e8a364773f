#include "localserver/assistant/Conversation.h"

#include "localserver/accounts/AccountStore.h"
#include "protocol/assistant/MessageInputValidator.h"

namespace Dravelin::Local {

using Assistant::CommandInfo;
using Assistant::WireMessage;

namespace {

constexpr int Messages = 10;
constexpr int WindowSeconds = 10;
constexpr int PauseSeconds = 5;

const CommandInfo About{"/about", "درباره دستیار"};
const CommandInfo Link{"/link", "یک پیوند"};
const CommandInfo Fault{"/fault", "یک خطا"};
const CommandInfo Pause{"/pause", "کمی مکث"};
const CommandInfo Picture{"/picture", "یک تصویر"};

} // namespace

Conversation::Conversation(Options options, std::function<void(const WireMessage&)> say, Action end)
    : m_options(std::move(options)), m_say(std::move(say)), m_end(std::move(end)), m_isIdentified(!m_options.accounts) {
    // What the client spaces out may arrive closer together.
    m_rate.SetLimits(Messages, WindowSeconds - 1);
    WireMessage welcome{.text = "سلام! یک دستور را انتخاب کنید یا پیامی بنویسید.",
                        .commands = {About, Link, Fault, Pause},
                        .maxMessageCharacters = Assistant::MessageInputValidator::MaxCharacters,
                        .rateLimitMessages = Messages,
                        .rateLimitWindowSeconds = WindowSeconds,
                        .heartbeatSeconds = 30};
    if (m_options.accounts)
        welcome.commands += Picture;
    Say("welcome", {}, welcome);
}

void Conversation::Handle(const QByteArray& json) {
    WireMessage request;
    try {
        request = WireMessage::FromUtf8(json);
    } catch (const JsonError&) {
        return m_end();
    }
    if (request.version != WireMessage::Version || request.requestId.isEmpty() ||
        m_isIdentified == (request.type == "identify"))
        return m_end();
    if (const qint64 wait = m_rate.Reserve())
        return Say("error", request,
                   {.text = "کمی آهسته‌تر!",
                    .code = "rate_limited",
                    .retryAfterSeconds = int((wait + 999) / 1000)});
    if (request.type == "identify")
        Identify(request);
    else if (request.type == "ping")
        Say("pong", request);
    else if (request.type == "message")
        Answer(request);
    else
        m_end();
}

void Conversation::Identify(const WireMessage& request) {
    m_isIdentified = m_options.accounts->Authenticate(request.username, request.token) != nullptr;
    if (m_isIdentified)
        return Say("identified", request);
    Say("error", request, {.text = "ورود شما پذیرفته نشد.", .code = "unauthorized"});
    m_end();
}

void Conversation::Answer(const WireMessage& request) {
    QString error;
    if (!Assistant::MessageInputValidator::TryValidate(request.text, error))
        return Say("error", request, {.text = error, .code = "invalid_text"});
    if (request.text == About.command)
        return Say(
            "reply", request,
            {.text =
                 QString(
                     "من حریف تمرینی شما هستم و جز چند دستور چیزی نمی‌فهمم. ")
                     .repeated(30)
                     .trimmed()});
    if (request.text == Link.command)
        return Say("reply", request, {.text = "این پیوند را باز کنید.", .url = "https://example.org/"});
    if (request.text == Fault.command)
        return Say("error", request, {.text = "این دستور همیشه خطا می‌دهد.", .code = "failed"});
    if (request.text == Pause.command) {
        m_rate.Block(PauseSeconds);
        return Say("error", request,
                   {.text = "چند ثانیه صبر کنید.", .code = "rate_limited", .retryAfterSeconds = PauseSeconds});
    }
    if (request.text == Picture.command && m_options.accounts) {
        Say("reply", request, {.text = "این هم یک تصویر."});
        return Say("image", {},
                   {.text = "تصویر نمونه",
                    .messageId = QUuid::createUuid().toString(QUuid::Id128),
                    .imageUrl = m_options.pictureUrl,
                    .imageFileName = "assistant.png"});
    }
    Say("reply", request,
        {.text = "پیام شما رسید، اما من فقط دستورها را می‌فهمم."});
}

void Conversation::Say(const QString& type, const WireMessage& request, WireMessage message) {
    message.version = WireMessage::Version;
    message.type = type;
    message.requestId = request.requestId;
    message.sessionId = m_sessionId;
    m_say(message);
}

} // namespace Dravelin::Local
