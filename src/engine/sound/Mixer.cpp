#include "engine/sound/Mixer.h"

#include <thread>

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

bool Mixer::Add(ILiveSound& sound) {
    const auto slot = std::ranges::find(m_live, nullptr, &LiveSlot::owner);
    if (slot == m_live.end())
        return false;
    slot->owner = &sound;
    slot->sound = &sound;
    return true;
}

void Mixer::Remove(ILiveSound& sound) {
    const auto slot = std::ranges::find(m_live, &sound, &LiveSlot::owner);
    if (slot == m_live.end())
        return;
    // The output's thread puts it back within the moment that one block takes.
    for (ILiveSound* expected = &sound; !slot->sound.compare_exchange_weak(expected, nullptr); expected = &sound)
        std::this_thread::yield();
    slot->owner = nullptr;
}

void Mixer::AddLive(std::span<float> output) noexcept {
    const float volume = m_liveVolume;
    for (; !output.empty(); output = output.subspan(std::min(output.size(), m_block.size()))) {
        const std::span<float> sum = output.first(std::min(output.size(), m_block.size()));
        const std::span<float> block = std::span(m_block).first(sum.size());
        const float from = m_liveGain;
        const float glide = (volume - from) / float(sum.size());
        m_liveGain = volume;
        for (LiveSlot& slot : m_live) {
            ILiveSound* sound = slot.sound ? slot.sound.exchange(nullptr) : nullptr;
            if (!sound)
                continue;
            sound->Render(block);
            slot.sound = sound;
            for (size_t index = 0; index < sum.size(); ++index)
                sum[index] += (from + glide * float(index + 1)) * block[index];
        }
    }
}

bool Mixer::IsIdle() const {
    return std::ranges::all_of(m_slots, [](const Slot& slot) { return slot.state == State::Free; }) &&
           std::ranges::all_of(m_live, [](const LiveSlot& slot) { return !slot.sound; });
}

void Mixer::Render(std::span<float> output) noexcept {
    std::ranges::fill(output, 0.0f);
    if (!m_paused && !output.empty())
        AddAll(output);
    m_played->Write(output);
}

void Mixer::AddPause(size_t samples) noexcept {
    std::ranges::fill(m_block, 0.0f);
    for (; samples > 0; samples -= std::min(samples, m_block.size()))
        m_played->Write(std::span(m_block).first(std::min(samples, m_block.size())));
}

void Mixer::AddAll(std::span<float> output) noexcept {
    for (Slot& slot : m_slots) {
        const State state = slot.state;
        if (state == State::Free)
            continue;
        const bool stopping = state == State::Stopping;
        if (!Add(slot, stopping ? 0 : slot.volume.load(), output) || stopping)
            slot.state = State::Free;
    }
    AddLive(output);
    for (float& sample : output)
        sample = std::clamp(sample, -1.0f, 1.0f);
}

} // namespace Dravelin
