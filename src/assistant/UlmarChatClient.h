#pragma once

#include "assistant/WebSocketChatClient.h"

namespace Dravelin::Assistant {

/// The player's connection to the assistant, as the settings give it. It tells a little in each frame, so that a
/// service that talks too much neither stops the game nor fills the memory.
class UlmarChatClient : public WebSocketChatClient {
    Q_OBJECT

public:
    static constexpr size_t MaximumQueuedCallbacks = 1024;
    static constexpr size_t CallbacksPerFrame = 128;

    UlmarChatClient();

    Completion<> ConnectAsync();

private:
    void Queue(Action callback);
    void Drain();

    std::deque<Action> m_callbacks;
    bool m_overflowed = false;
    Timer m_nextFrame;
};

} // namespace Dravelin::Assistant
