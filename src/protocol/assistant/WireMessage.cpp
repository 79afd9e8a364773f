#include "protocol/assistant/WireMessage.h"

#include "protocol/assistant/MessageInputValidator.h"

#include <QUrl>

namespace Dravelin::Assistant {
namespace {

constexpr qsizetype LongestMessageId = 64;
constexpr qsizetype LongestImageUrl = 2048;

bool IsBlank(const QString& text) {
    return text.trimmed().isEmpty();
}

bool IsWithin(int value, int lowest, int highest) {
    return value >= lowest && value <= highest;
}

} // namespace

bool IsImageUrl(const QString& text) {
    const auto isUnsafe = [](QChar character) {
        return character.isSpace() || character.category() == QChar::Other_Control;
    };
    if (text.isEmpty() || text.size() > LongestImageUrl || std::ranges::any_of(text, isUnsafe))
        return false;
    const QUrl url(text, QUrl::StrictMode);
    return url.isValid() && url.scheme() == "https" && !url.host().isEmpty() && !url.authority().contains('@') &&
           !url.hasFragment();
}

WireMessage WireMessage::Request(const QString& type) {
    return {.version = Version, .type = type, .requestId = QUuid::createUuid().toString(QUuid::Id128)};
}

WireMessage WireMessage::FromUtf8(const QByteArray& json) {
    return FromJson<WireMessage>(ParseJson(json, JsonOptions::Lenient()), {.converts = true});
}

void ValidateWelcome(const WireMessage& message, Greeting greeting) {
    const bool isComplete =
        message.version == WireMessage::Version && message.type == "welcome" && !IsBlank(message.sessionId) &&
        (greeting == Greeting::Optional || !IsBlank(message.text)) && !message.commands.isEmpty() &&
        IsWithin(message.maxMessageCharacters, 1, MessageInputValidator::MaxCharacters) &&
        IsWithin(message.rateLimitMessages, 1, 100000) && IsWithin(message.rateLimitWindowSeconds, 1, 3600) &&
        IsWithin(message.heartbeatSeconds, 1, 60);
    if (!isComplete)
        throw DataFormatError("اطلاعات شروع سشن معتبر نیست.");
    for (const CommandInfo& entry : message.commands)
        if (IsBlank(entry.command) || IsBlank(entry.title))
            throw DataFormatError("فهرست دستورات معتبر نیست.");
}

void ValidateImage(const WireMessage& message) {
    QString captionError;
    const bool isValid = !IsBlank(message.messageId) && message.messageId.size() <= LongestMessageId &&
                         IsImageUrl(message.imageUrl) &&
                         (message.text.isEmpty() || MessageInputValidator::TryValidate(message.text, captionError));
    if (!isValid)
        throw DataFormatError("تصویر معتبر نیست.");
}

} // namespace Dravelin::Assistant
