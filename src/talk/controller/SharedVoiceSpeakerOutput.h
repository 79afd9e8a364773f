#pragma once

#include "engine/sound/Mixer.h"
#include "voice/playback/SharedVoicePlayback.h"

namespace Dravelin::ClientVoice {

/// A place in the mixer for one speaker of the shared voice.
class SharedVoiceSpeakerOutput : private ILiveSound {
public:
    /// The speaker stays bound, and the playback is there, as long as this is.
    SharedVoiceSpeakerOutput(SharedVoicePlayback& playback, size_t speaker) : m_playback(playback), m_speaker(speaker) {
        Mixer::Current().Add(*this);
    }
    ~SharedVoiceSpeakerOutput() override { Mixer::Current().Remove(*this); }

private:
    void Render(std::span<float> block) noexcept override {
        m_playback.RenderSpeaker(m_speaker, block, Mixer::SampleRate);
    }

    SharedVoicePlayback& m_playback;
    const size_t m_speaker;
};

} // namespace Dravelin::ClientVoice
