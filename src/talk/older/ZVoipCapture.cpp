#include "talk/older/ZVoipCapture.h"

#include "engine/sound/AndroidNativeSound.h"
#include "net/NetworkManager.h"
#include "settings/GameState.h"
#include "talk/room/ZVoip.h"
#include "voice/wire/ZVoipFrame.h"

namespace Dravelin {
namespace {

constexpr int LargestPacket = 3840;
constexpr double FrameSeconds = 0.02;
constexpr int MostGainSteps = 2048;

int Checked(int framesPerDatagram) {
    if (framesPerDatagram < 1 || framesPerDatagram > ZVoipCapture::MostFrames)
        throw std::invalid_argument("No datagram holds so many frames.");
    return framesPerDatagram;
}

AndroidNativeSound& Sound() {
    return *AndroidNativeSound::instance;
}

} // namespace

ZVoipCapture::ZVoipCapture(const ZVoip& settings)
    : m_settings(settings), m_framesPerDatagram(Checked(settings.OpusFrameCountSend)),
      m_encoder(settings.OpusBitrate, settings.complexity, LargestPacket),
      m_ring(size_t(AndroidNativeSound::SampleRate * AndroidNativeSound::LengthInSec)), m_packet(LargestPacket) {
    Sound().StartMic();
    const bool hasGain = settings.GainProcess && GameState::instance->AutoGainDefault;
    Sound().SetGainProcess(hasGain);
    Sound().SetGain(settings.ManualGainLevel);
    Sound().SetMaxIteration(MostGainSteps);
    Sound().SetAutoGainProcess(hasGain && settings.AutoGain);
    m_head = size_t(std::max(Sound().GetPosition(), 0));
}

ZVoipCapture::~ZVoipCapture() {
    if (AndroidNativeSound::instance)
        Sound().SuspendLegacyCaptureForSharedVoice();
}

bool ZVoipCapture::Read(const std::function<void(const QByteArray& datagram)>& send) {
    const int position = Sound().GetPosition();
    if (position < 0 || !Sound().isRecording())
        return false;
    Sound().GetData(m_ring);
    while ((size_t(position) + m_ring.size() - m_head) % m_ring.size() > FrameSamples) {
        m_hasBegun = true;
        for (float& sample : m_frame)
            sample = m_ring[std::exchange(m_head, (m_head + 1) % m_ring.size())];
        m_level = AndroidNativeSound::ComputeLevel(m_frame, 0, m_frame.size());
        if (!IsAudible())
            continue;
        Encode();
        if (m_packets.size() == m_framesPerDatagram)
            send(ZVoipFrame::ToFrame(NetworkManager::instance->MyIdInRoom(), std::exchange(m_packets, {})));
    }
    return true;
}

bool ZVoipCapture::IsAudible() {
    if (m_level >= m_settings.SamrtSendMinLevel)
        return m_isSpeaking = true;
    if (!m_settings.SmartSend)
        return true;
    if (m_fadeRemaining > 0) {
        m_fadeRemaining -= FrameSeconds;
        return true;
    }
    if (!std::exchange(m_isSpeaking, false))
        return false;
    m_fadeRemaining = m_settings.FadeOUtMiliSecond;
    return true;
}

void ZVoipCapture::Encode() {
    m_packets += QByteArray(m_packet.data(), m_encoder.Encode(m_frame, m_packet));
}

} // namespace Dravelin
