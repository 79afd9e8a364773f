#pragma once

#include "voice/capture/SharedVoiceCaptureAuthorization.h"
#include "voice/link/SharedVoiceTransport.h"

namespace Dravelin::ClientVoice {

/// Owns the transport to the room's voice relay while there is a session, and the right to send speech on it. Main
/// thread only, but for the holds.
class SharedVoiceTransportOwner {
public:
    /// Keeps speech from leaving as long as what it returns is held.
    using Hold = std::function<std::shared_ptr<void>()>;

    SharedVoiceTransportOwner() = default;
    SharedVoiceTransportOwner(const SharedVoiceTransportOwner&) = delete;
    SharedVoiceTransportOwner& operator=(const SharedVoiceTransportOwner&) = delete;
    ~SharedVoiceTransportOwner() { Close(); }

    /// Begins to register with the relay, in place of an earlier session. Throws for a session that is not valid for
    /// that server, or when there is no socket to be had.
    void Open(SharedVoiceSession session, const QHostAddress& server);
    /// No speech leaves once this has returned.
    void Close();
    /// No speech leaves once this has returned, but the session stays open. Only the next recording may send again.
    void SealSending();
    /// Frees what closed sessions have left behind.
    void Tidy();

    /// Null without a session.
    SharedVoiceTransport* Current() const { return m_transport.get(); }
    bool IsRegistered() const { return m_transport && m_transport->IsRegistered(); }
    /// What was granted, without the key. Only while there is a transport.
    const SharedVoiceSession& Session() const { return m_session; }
    SharedVoiceCaptureAuthorization& Authorization() { return m_fence->authorization; }

    /// For any thread, and as long as it likes. Speech leaves again once the right was renewed after the release.
    Hold CaptureHold() const;

private:
    struct Fence {
        SharedVoiceCaptureAuthorization authorization;
        std::mutex gate;
        SharedVoiceTransport* transport = nullptr;
    };

    void SetFenced(SharedVoiceTransport* transport);

    const std::shared_ptr<Fence> m_fence = std::make_shared<Fence>();
    std::unique_ptr<SharedVoiceTransport> m_transport;
    SharedVoiceSession m_session;
    /// Closed transports, whose threads may still be ending.
    std::vector<std::unique_ptr<SharedVoiceTransport>> m_retired;
};

} // namespace Dravelin::ClientVoice
