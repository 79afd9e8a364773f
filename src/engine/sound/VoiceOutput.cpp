#include "engine/sound/VoiceOutput.h"

namespace Dravelin {

namespace {

constexpr int Millisecond = Mixer::SampleRate / 1000;
/// What waits on average. It has to outlast the device's appetite, which comes in lumps, and a late writer.
constexpr int WantedLength = 40 * Millisecond;
constexpr int LongestQueue = 160 * Millisecond;
/// So quickly the average follows, and so far may the speed deviate: by 0.5 %, which nobody hears.
constexpr float AveragedSamples = 2 * Mixer::SampleRate;
constexpr float LargestCorrection = Mixer::SampleRate / 200;
/// The correction for each sample that the queue is too long.
constexpr float CorrectionPerSample = 0.25f;

} // namespace

VoiceOutput::VoiceOutput(Mixer& mixer, SharedVoiceRoute route)
    : m_mixer(mixer), m_earlierVolume(mixer.LiveVolume()), m_queue(LongestQueue), m_usualLength(WantedLength) {
    SetRoute(route);
    if (!m_mixer.Add(*this))
        throw std::runtime_error("Too many live sounds play already.");
}

VoiceOutput::~VoiceOutput() {
    m_mixer.Remove(*this);
    m_mixer.SetLiveVolume(m_earlierVolume);
}

bool VoiceOutput::Write(std::span<const float> frame) {
    m_queue.Write(frame);
    return true;
}

bool VoiceOutput::SetRoute(SharedVoiceRoute route) {
    m_route = route;
    m_mixer.SetLiveVolume(route == SharedVoiceRoute::Earpiece ? Mixer::EarpieceVolume : 1);
    return true;
}

void VoiceOutput::Render(std::span<float> block) noexcept {
    const int length = m_queue.Count();
    if (!m_isFlowing && length >= WantedLength) {
        m_isFlowing = true;
        m_usualLength = WantedLength;
    }
    size_t read = 0;
    if (m_isFlowing) {
        m_usualLength += (float(length) - m_usualLength) * float(block.size()) / AveragedSamples;
        const float excess = (m_usualLength - WantedLength) * CorrectionPerSample;
        const float correction = std::clamp(excess, -LargestCorrection, LargestCorrection);
        read = m_queue.Read(Mixer::SampleRate - int(correction), block);
        m_isFlowing = read == block.size();
    }
    m_transition.Apply(block, read, Mixer::SampleRate);
}

} // namespace Dravelin
