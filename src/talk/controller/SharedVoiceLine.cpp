/*
 * Replaces the transport of one voice session by that of the next. Open closes the old one, starts
 * the new one and names it in the fence; Close moves it to the retired list, where it stays until
 * Tidy finds it complete.
 */
#include "talk/controller/SharedVoiceLine.h"

namespace Dravelin::ClientVoice {

void SharedVoiceLine::Open(SharedVoiceSession session, const QHostAddress& server) {
    Close();
    auto transport = std::make_unique<SharedVoiceTransport>(
        session, server, [fence = m_fence.get()] { return fence->authorization.IsGrantedFast(); });
    // Cleared only after the transport was constructed with it; the session kept in m_session
    // carries no key.
    session.key.clear();
    transport->Start();
    m_session = std::move(session);
    m_transport = std::move(transport);
    SetFenced(m_transport.get());
}

void SharedVoiceLine::Close() {
    m_fence->authorization.Seal();
    if (!m_transport)
        return;
    m_transport->Stop();
    // Waits for the gate, so no hold is still using the transport once it is retired and Tidy may
    // destroy it.
    SetFenced(nullptr);
    m_retired.push_back(std::move(m_transport));
}

void SharedVoiceLine::SealSending() {
    m_fence->authorization.Seal();
    if (m_transport)
        m_transport->InvalidateOutgoingAudio();
}

void SharedVoiceLine::Tidy() {
    std::erase_if(m_retired, [](const auto& transport) { return transport->IsComplete(); });
}

SharedVoiceLine::Hold SharedVoiceLine::CaptureHold() const {
    return [fence = m_fence] {
        std::shared_ptr<void> hold = fence->authorization.Hold();
        const std::scoped_lock lock(fence->gate);
        if (fence->transport)
            fence->transport->FenceCaptureSending();
        return hold;
    };
}

void SharedVoiceLine::SetFenced(SharedVoiceTransport* transport) {
    const std::scoped_lock lock(m_fence->gate);
    m_fence->transport = transport;
}

} // namespace Dravelin::ClientVoice
