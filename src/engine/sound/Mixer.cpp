#include "engine/sound/Mixer.h"

namespace Dravelin {

Mixer::Voice Mixer::Start(Samples samples, size_t from, bool loop, float volume) {
    const auto slot = std::ranges::find_if(m_slots, [](const Slot& slot) { return slot.state == State::Free; });
    if (slot == m_slots.end() || from >= samples->size())
        return 0;
    slot->voice = ++m_lastVoice;
    slot->samples = std::move(samples);
    slot->position = from;
    slot->loop = loop;
    slot->gain = volume;
    slot->volume = volume;
    slot->state = State::Playing;
    return slot->voice;
}

Mixer::Slot* Mixer::Find(Voice voice) {
    const auto slot = std::ranges::find(m_slots, voice, &Slot::voice);
    return voice != 0 && slot != m_slots.end() ? &*slot : nullptr;
}

void Mixer::SetVolume(Voice voice, float volume) {
    if (Slot* slot = Find(voice))
        slot->volume = volume;
}

void Mixer::Stop(Voice voice) {
    State playing = State::Playing;
    if (Slot* slot = Find(voice))
        slot->state.compare_exchange_strong(playing, State::Stopping);
}

/// Glides to the new gain over the block, so that no change clicks. Returns whether the sound goes on.
bool Mixer::Add(Slot& slot, float targetGain, std::span<float> output) {
    const std::vector<float>& samples = *slot.samples;
    const float glide = (targetGain - slot.gain) / output.size();
    for (float& sum : output) {
        slot.gain += glide;
        sum += samples[slot.position] * slot.gain;
        if (++slot.position < samples.size())
            continue;
        if (!slot.loop)
            return false;
        slot.position = 0;
    }
    slot.gain = targetGain;
    return true;
}

void Mixer::Render(std::span<float> output) noexcept {
    std::ranges::fill(output, 0.0f);
    if (m_paused || output.empty())
        return;
    for (Slot& slot : m_slots) {
        const State state = slot.state;
        if (state == State::Free)
            continue;
        const bool stopping = state == State::Stopping;
        if (!Add(slot, stopping ? 0 : slot.volume.load(), output) || stopping)
            slot.state = State::Free;
    }
    for (float& sample : output)
        sample = std::clamp(sample, -1.0f, 1.0f);
}

} // namespace Dravelin
