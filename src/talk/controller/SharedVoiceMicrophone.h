#pragma once

#include "talk/controller/SharedVoiceTransportOwner.h"
#include "voice/capture/SharedVoiceCapturePump.h"
#include "voice/capture/SharedVoiceInput.h"

namespace Dravelin::ClientVoice {

/// The player's wish to speak. While it lasts the microphone is opened whenever there is a session to speak in.
/// Nothing that was recorded before an opening leaves after it.
class SharedVoiceMicrophone {
public:
    /// How long a device may take to start, and an earlier recording to let go of it.
    static constexpr double LongestStart = 8;
    static constexpr double LongestRelease = 2;

    explicit SharedVoiceMicrophone(SharedVoiceTransportOwner& transport) : m_transport(transport) {}

    bool IsWanted() const { return m_isWanted; }

    void Want() { m_isWanted = true; }
    /// Ends the wish too.
    void Close();
    /// Stops the recording until there is another session.
    void Interrupt();
    /// Once a frame while the player may speak and wants to: opens the microphone, or keeps it sending. `input` must
    /// not go before the microphone was closed or interrupted.
    void Serve(SharedVoiceInput& input);

    /// What is recorded from now on gets this gain.
    void SetOptions(const SharedVoiceInputOptions& options);
    /// Stops sending at once; the next Serve closes the microphone with a notice.
    void Abort();

private:
    /// A device that needs time, and is asked again.
    struct Wait {
        std::string_view reason;
        double since = 0;
        double nextAttempt = 0;
    };

    void Open(SharedVoiceInput& input);
    void Record(SharedVoiceInput& input, std::unique_ptr<SharedVoicePacketizer> packetizer);
    void AwaitDevice(std::string_view reason);
    void GiveUp(const QString& notice);

    SharedVoiceTransportOwner& m_transport;
    SharedVoiceInput* m_input = nullptr;
    std::unique_ptr<SharedVoiceCapturePump> m_pump;
    std::optional<Wait> m_wait;
    bool m_isWanted = false;
};

} // namespace Dravelin::ClientVoice
