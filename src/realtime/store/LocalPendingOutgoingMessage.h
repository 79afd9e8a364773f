#pragma once

#include "realtime/protocol/MessageTypes.h"

#include <QByteArray>

#include <optional>

namespace Dravelin::Realtime {

/// The first two and Failed still wait to be sent.
enum class LocalPendingOutgoingState : quint8 { Pending, Sending, Accepted, Failed };

/// A message that the service has not accepted yet.
struct LocalPendingOutgoingMessage {
    /// A GUID; see `DirectSendRequest`.
    QString ClientMessageId;
    qint64 ConversationId = 0;
    qint64 RecipientUserId = 0;
    MessageContentType ContentType{};
    QByteArray Payload;
    /// Gives the order. The store raises it above that of every message that waits.
    qint64 CreatedAtUnixMs = 0;
    std::optional<qint64> LastAttemptUnixMs;
    /// How often the service has refused it, unless it was only asked too fast.
    int AttemptCount = 0;
    LocalPendingOutgoingState State = LocalPendingOutgoingState::Pending;
    std::optional<QString> LastErrorCode;
    /// False once it has failed for good.
    bool Retryable = true;

    /// After so many refusals it lets the others pass. It counts as failed then, but still goes as soon as it is taken.
    static constexpr int MostRefusals = 5;
    bool HasFailed() const { return !Retryable || AttemptCount >= MostRefusals; }
};

} // namespace Dravelin::Realtime
