#include "assistant/UlmarChatClient.h"

#include "assistant/AssistantSettings.h"
#include "core/Setting.h"

#include <QPointer>

namespace Dravelin::Assistant {
namespace {

WebSocketChatClient::Options OptionsOf(const AssistantSettings& settings) {
    return {settings.allowInsecureLoopback, settings.CertificateHandler()};
}

} // namespace

UlmarChatClient::UlmarChatClient()
    : WebSocketChatClient([this](Action callback) { Queue(std::move(callback)); },
                          OptionsOf(Setting<AssistantSettings>())) {}

Completion<> UlmarChatClient::ConnectAsync() {
    return WebSocketChatClient::ConnectAsync(Setting<AssistantSettings>().addresses);
}

void UlmarChatClient::Queue(Action callback) {
    if (m_callbacks.size() == MaximumQueuedCallbacks)
        m_overflowed = true;
    else
        m_callbacks.push_back(std::move(callback));
    if (!m_nextFrame.IsRunning())
        m_nextFrame.Start(0, [this] { Drain(); });
}

void UlmarChatClient::Drain() {
    // Whoever hears a callback may delete this.
    const QPointer self(this);
    if (std::exchange(m_overflowed, false)) {
        m_callbacks.clear();
        DisconnectAsync();
        // Of a connection that had already ended, the end was lost with the rest.
        if (m_callbacks.empty())
            EndSession("اتصال پایان یافت.");
        RunGuarded("assistant", [&] { emit Error("صف دریافت پیام پر شد و اتصال بسته شد؛ دوباره متصل شوید."); });
    }
    for (size_t left = CallbacksPerFrame; self && left > 0 && !m_callbacks.empty(); --left) {
        const Action callback = std::move(m_callbacks.front());
        m_callbacks.pop_front();
        RunGuarded("assistant", callback);
    }
    if (self && !m_callbacks.empty() && !m_nextFrame.IsRunning())
        m_nextFrame.Start(0, [this] { Drain(); });
}

} // namespace Dravelin::Assistant
