#include "talk/controller/SharedVoiceTransportOwner.h"

namespace Dravelin::ClientVoice {

void SharedVoiceTransportOwner::Open(SharedVoiceSession session, const QHostAddress& server) {
    Close();
    auto transport = std::make_unique<SharedVoiceTransport>(
        session, server, [fence = m_fence.get()] { return fence->authorization.IsGrantedFast(); });
    session.key.clear();
    transport->Start();
    m_session = std::move(session);
    m_transport = std::move(transport);
    SetFenced(m_transport.get());
}

void SharedVoiceTransportOwner::Close() {
    m_fence->authorization.Seal();
    if (!m_transport)
        return;
    m_transport->Stop();
    SetFenced(nullptr);
    m_retired.push_back(std::move(m_transport));
}

void SharedVoiceTransportOwner::SealSending() {
    m_fence->authorization.Seal();
    if (m_transport)
        m_transport->InvalidateOutgoingAudio();
}

void SharedVoiceTransportOwner::Tidy() {
    std::erase_if(m_retired, [](const auto& transport) { return transport->IsComplete(); });
}

SharedVoiceTransportOwner::Hold SharedVoiceTransportOwner::CaptureHold() const {
    return [fence = m_fence] {
        std::shared_ptr<void> hold = fence->authorization.Hold();
        const std::scoped_lock lock(fence->gate);
        if (fence->transport)
            fence->transport->FenceCaptureSending();
        return hold;
    };
}

void SharedVoiceTransportOwner::SetFenced(SharedVoiceTransport* transport) {
    const std::scoped_lock lock(m_fence->gate);
    m_fence->transport = transport;
}

} // namespace Dravelin::ClientVoice
