#include "talk/older/SeatVoices.h"

#include "net/NetworkManager.h"
#include "talk/room/ZVoip.h"

namespace Dravelin {
namespace {

/// So much waits at least while a speaker is heard.
constexpr size_t HeardSamples = 480;

} // namespace

/// One member's playback in the mixer.
class SeatVoices::Voice : public ILiveSound {
public:
    explicit Voice(QString username)
        : username(std::move(username)),
          playback(std::make_shared<SeatVoicePlayback>(ZVoip::instance->audioClipLength)) {
        Mixer::Current().Add(*this);
    }
    ~Voice() override { Mixer::Current().Remove(*this); }

    void Render(std::span<float> block) noexcept override { playback->Render(block); }

    /// Once a frame: whether the member's speech has to be asked for again.
    bool IsMissed(bool isMicrophoneOpen) {
        if (std::exchange(m_isOpen, isMicrophoneOpen) != isMicrophoneOpen && isMicrophoneOpen) {
            playback->BeginSpeech();
            m_openSeconds = 0;
            m_isWatched = true;
        }
        if (!m_isOpen || !m_isWatched)
            return false;
        m_openSeconds += Time::Delta();
        const size_t waiting = playback->RecivedPackets() > 0 ? playback->LoadedPcm() : 0;
        if (waiting > HeardSamples && NetworkManager::instance->phase == Phase::lobby)
            m_isWatched = false;
        if (waiting > 0 || m_openSeconds < SecondsOfSilence)
            return false;
        m_isWatched = false;
        return true;
    }

    const QString username;
    const std::shared_ptr<SeatVoicePlayback> playback;

private:
    bool m_isOpen = false;
    bool m_isWatched = false;
    double m_openSeconds = 0;
};

SeatVoices::SeatVoices() = default;
SeatVoices::~SeatVoices() = default;

void SeatVoices::Follow(const std::function<void(int seat)>& recheck) {
    NetworkManager& room = *NetworkManager::instance;
    const std::lock_guard lock(m_gate);
    std::erase_if(m_voices, [&](const auto& entry) {
        const auto& [seat, voice] = entry;
        const RoomUser* member = room.MemberAt(seat);
        return !member || member->Username != voice->username || !ZVoip::IsHeard(seat);
    });
    for (const RoomUser& member : room.Members()) {
        const int seat = member.IdInRoom;
        if (!ZVoip::IsHeard(seat))
            continue;
        std::unique_ptr<Voice>& voice = m_voices[seat];
        if (!voice)
            voice = std::make_unique<Voice>(member.Username);
        if (voice->IsMissed(member.IsMicOpen && seat != room.MyIdInRoom()))
            recheck(seat);
    }
}

void SeatVoices::Clear() {
    const std::lock_guard lock(m_gate);
    m_voices.clear();
}

void SeatVoices::StopAdminPlayback(const AdminRoomListener& owner) {
    const std::lock_guard lock(m_gate);
    for (const auto& [seat, voice] : m_voices)
        voice->playback->StopAdminPlayback(owner);
}

std::shared_ptr<SeatVoicePlayback> SeatVoices::Of(int seat) const {
    const std::lock_guard lock(m_gate);
    const auto voice = m_voices.find(seat);
    return voice == m_voices.end() ? nullptr : voice->second->playback;
}

} // namespace Dravelin
