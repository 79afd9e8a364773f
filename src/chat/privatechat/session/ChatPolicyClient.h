#pragma once

#include "realtime/client/RealtimeClient.h"

namespace Dravelin::PrivateChat {

/// The private chat's link. It sends texts only; an emoji or a sticker is one, too (see ChatMediaText).
class ChatPolicyClient : public Realtime::RealtimeClient {
public:
    using RealtimeClient::RealtimeClient;

    Task<Realtime::DirectSendAccepted> SendDirectMessageAsync(qint64 conversationId, QUuid clientMessageId,
                                                              Realtime::MessageContentType contentType,
                                                              QByteArray payload, CancellationToken token) override {
        // As a refusal it is final. Anything else would leave the message waiting, and hold up its conversation.
        if (contentType != Realtime::MessageContentType::Text)
            throw Realtime::RealtimeProtocolErrorException(
                {.Code = Realtime::ErrorCodes::ContentTypeNotAllowed,
                 .Message = "This integration currently sends text frames only."});
        return RealtimeClient::SendDirectMessageAsync(conversationId, clientMessageId, contentType, payload, token);
    }
};

} // namespace Dravelin::PrivateChat
