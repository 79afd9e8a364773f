#include "voice/older/SeatVoicePlayback.h"

#include "voice/wire/ZVoipFrame.h"

#include <algorithm>

namespace Dravelin {

bool SeatVoicePlayback::Play(QByteArrayView datagram, const AdminRoomListener* owner) {
    const std::lock_guard lock(m_delivery);
    if (std::exchange(m_owner, owner) != owner)
        Clear();
    ++m_recived;
    // The microphone may have been opened anew. What the decoder knows of earlier speech would make this far too loud.
    if (IsSilent())
        m_decoder.Reset();
    for (const QByteArray& packet : ZVoipFrame::fromFrame(datagram)) {
        const size_t samples = m_decoder.Decode(packet, m_pcm);
        if (samples == 0)
            return false;
        Append(std::span(m_pcm).first(samples));
    }
    return true;
}

bool SeatVoicePlayback::IsSilent() {
    const std::lock_guard lock(m_gate);
    return m_sinceSpeech > EndOfSpeech;
}

void SeatVoicePlayback::StopAdminPlayback(const AdminRoomListener& owner) {
    const std::lock_guard lock(m_delivery);
    if (m_owner != &owner)
        return;
    m_owner = nullptr;
    Clear();
}

void SeatVoicePlayback::Clear() {
    m_decoder.Reset();
    std::vector<float> freedLater;
    const std::lock_guard lock(m_gate);
    freedLater.swap(m_queue);
    m_loaded = m_first = 0;
    m_isBuffered = false;
}

void SeatVoicePlayback::BeginSpeech() {
    const std::lock_guard lock(m_gate);
    m_recived = 0;
    m_isBuffered &= m_loaded >= m_prebuffer;
}

void SeatVoicePlayback::Append(std::span<const float> samples) {
    std::vector<float> freedLater;
    const std::lock_guard lock(m_gate);
    const size_t loaded = m_loaded;
    if (loaded + samples.size() > m_queue.size() && m_queue.size() < MostSamples) {
        std::vector<float> larger(std::clamp<size_t>(2 * m_queue.size(), 2 * SampleRate, MostSamples));
        std::ranges::rotate_copy(m_queue, m_queue.begin() + ptrdiff_t(m_first), larger.begin());
        freedLater = std::exchange(m_queue, std::move(larger));
        m_first = 0;
    }
    for (size_t index = 0; index < samples.size(); ++index)
        m_queue[(m_first + loaded + index) % m_queue.size()] = samples[index];
    const size_t overwritten = loaded + samples.size() - std::min(loaded + samples.size(), m_queue.size());
    m_first = (m_first + overwritten) % m_queue.size();
    m_loaded = loaded + samples.size() - overwritten;
    m_isBuffered |= m_loaded >= m_prebuffer;
    m_sinceSpeech = 0;
}

void SeatVoicePlayback::Render(std::span<float> output) noexcept {
    size_t played = 0;
    if (const std::unique_lock lock(m_gate, std::try_to_lock); lock) {
        const size_t loaded = m_loaded;
        m_sinceSpeech += output.size();
        m_isBuffered |= loaded > 0 && m_sinceSpeech > EndOfSpeech;
        played = m_isBuffered ? std::min(output.size(), loaded) : 0;
        for (size_t index = 0; index < played; ++index)
            output[index] = m_queue[(m_first + index) % m_queue.size()];
        if (played > 0)
            m_first = (m_first + played) % m_queue.size();
        m_loaded = loaded - played;
    }
    std::ranges::fill(output.subspan(played), 0.0f);
}

} // namespace Dravelin
