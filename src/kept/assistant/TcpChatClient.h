#pragma once

#include "assistant/ChatClient.h"
#include "protocol/assistant/ChatFrames.h"

namespace Dravelin::Assistant {

/// The assistant's service over plain TCP. It asks nobody who they are, and sends no images.
class TcpChatClient : public ChatClient {
    Q_OBJECT

public:
    explicit TcpChatClient(Dispatch dispatch) : ChatClient(std::move(dispatch)) {}

    /// The connection is up, whether or not the service has welcomed the player.
    bool IsConnected() const { return m_session && m_isConnected; }

    void ConnectAsync(const QString& host, int port);

protected:
    QString TextOf(Failure failure, const QString& detail) const override;
    void HandleMessage(const WireMessage& message) override;
    QByteArray Encode(const QByteArray& json) const override { return ChatFrames::ToFrame(json); }

private:
    void HandleEvent(const MessageChannel::Event& event);
    void HandleBytes(const QByteArray& bytes);

    bool m_isConnected = false;
    ChatFrames m_frames;
};

} // namespace Dravelin::Assistant
