#pragma once

#include "core/Record.h"

namespace Dravelin::Assistant {

/// A message that breaks the protocol. What it says may be shown to the player.
struct DataFormatError : std::runtime_error {
    explicit DataFormatError(const QString& text) : std::runtime_error(text.toStdString()) {}
};

struct CommandInfo {
    /// What is sent, as an ordinary text, when the player picks it.
    QString command;
    QString title;
    RECORD(command, title)
};

/// Every message of the assistant's protocol, in either direction; each type uses some of the fields.
struct WireMessage {
    static constexpr int Version = 1;
    static constexpr int MaximumBytes = 16384;

    int version = 0;
    QString type;
    QString requestId;
    QString sessionId;
    QString text;
    QString url;
    QString code;
    QString username;
    QString token;
    QString messageId;
    QString imageUrl;
    QString imageFileName;
    int retryAfterSeconds = 0;
    QList<CommandInfo> commands;
    int maxMessageCharacters = 0;
    int rateLimitMessages = 0;
    int rateLimitWindowSeconds = 0;
    int heartbeatSeconds = 0;
    RECORD(version, type, requestId, sessionId, text, url, code, username, token, messageId, imageUrl, imageFileName,
           retryAfterSeconds, commands, maxMessageCharacters, rateLimitMessages, rateLimitWindowSeconds,
           heartbeatSeconds)

    /// A message of the client, with an id of its own.
    static WireMessage Request(const QString& type);
    /// Reads the members that there are, and checks nothing else. Throws JsonError.
    static WireMessage FromUtf8(const QByteArray& json);
    QByteArray ToUtf8() const { return WriteJson(ToJson(*this)); }
};

enum class Greeting { Required, Optional };

/// Both throw a DataFormatError.
void ValidateWelcome(const WireMessage& message, Greeting greeting = Greeting::Required);
void ValidateImage(const WireMessage& message);
/// A plain https address, from which a picture may be fetched.
bool IsImageUrl(const QString& text);

} // namespace Dravelin::Assistant
