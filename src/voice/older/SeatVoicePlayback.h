#pragma once

#include "voice/sound/SharedOpus.h"

#include <atomic>
#include <mutex>
#include <vector>

namespace Dravelin {

class AdminRoomListener;

/// What the member on one seat says on the older voice. Whoever delivers a datagram decodes it, and the output asks for
/// the samples. The room's speech and what an administrator listens in on never mix: the one ends the other.
class SeatVoicePlayback {
public:
    static constexpr int SampleRate = 48'000;
    /// A record of a minute can be played back at once. Beyond that the oldest goes.
    static constexpr size_t MostSamples = 65 * SampleRate;
    /// Speech that is not followed by more is played although there is less than the prebuffer.
    static constexpr size_t EndOfSpeech = SampleRate / 2;

    /// So many samples are kept back before the speaker is heard.
    explicit SeatVoicePlayback(int prebuffer) : m_prebuffer(size_t(std::max(prebuffer, 0))) {}

    // From any thread. False when some of the datagram's speech is broken; what comes after that is left out.
    bool RecivedVoip(QByteArrayView datagram) { return Play(datagram, nullptr); }
    bool ProcessAdminVoip(QByteArrayView datagram, const AdminRoomListener& owner) { return Play(datagram, &owner); }
    /// Forgets what came from this listener.
    void StopAdminPlayback(const AdminRoomListener& owner);

    /// The member has opened the microphone.
    void BeginSpeech();
    /// How many datagrams have come since the microphone was opened.
    int RecivedPackets() const { return m_recived; }
    size_t LoadedPcm() const { return m_loaded; }

    /// The next samples, for the output's thread. Neither waits, allocates nor frees.
    void Render(std::span<float> output) noexcept;

private:
    bool Play(QByteArrayView datagram, const AdminRoomListener* owner);
    /// Nothing has come for a while.
    bool IsSilent();
    void Append(std::span<const float> samples);
    void Clear();

    const size_t m_prebuffer;

    /// Held by whoever delivers a datagram. It is taken before `m_gate`.
    std::mutex m_delivery;
    SharedOpusDecoder m_decoder;
    /// The longest that a packet can last.
    std::array<float, SampleRate * 120 / 1000> m_pcm;
    const AdminRoomListener* m_owner = nullptr;

    /// Guards the queue, a ring that grows as needed.
    std::mutex m_gate;
    std::vector<float> m_queue;
    size_t m_first = 0;
    bool m_isBuffered = false;
    /// How much was played, or could have been, since the last speech came.
    size_t m_sinceSpeech = 0;

    std::atomic<size_t> m_loaded = 0;
    std::atomic<int> m_recived = 0;
};

} // namespace Dravelin
