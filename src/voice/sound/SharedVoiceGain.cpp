#include "voice/sound/SharedVoiceGain.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace Dravelin {
namespace {

constexpr float SampleRate = 48'000;
constexpr float Silence = 0.000001f;

void Range(float value, float minimum, float maximum) {
    // Also refuses what is not a number.
    if (!(value >= minimum && value <= maximum))
        throw std::invalid_argument("Invalid shared voice processing value.");
}

} // namespace

void SharedVoiceInputOptions::Validate() const {
    Range(GainMultiplier, 0, 16);
    Range(TargetRms, 0.001f, 1);
    Range(MinimumGain, 0.001f, 16);
    Range(MaximumGain, MinimumGain, 32);
    Range(AttackMilliseconds, 1, 1000);
    Range(ReleaseMilliseconds, 1, 3000);
    Range(LimiterThreshold, 0.05f, 1);
    Range(NoiseGateRms, 0, 0.25f);
    Range(NoiseGateAttenuation, 0, 1);
    if (MaximumFramesPerPoll < 1 || MaximumFramesPerPoll > 16)
        throw std::invalid_argument("Invalid shared voice input options.");
}

void SharedVoiceGain::SetOptions(const SharedVoiceInputOptions& next) {
    next.Validate();
    m_options = next;
    m_gain = std::clamp(m_gain, m_options.MinimumGain, m_options.MaximumGain);
}

void SharedVoiceGain::Process(std::span<float> samples) {
    if (samples.empty())
        return;
    for (float& sample : samples)
        if (!std::isfinite(sample))
            sample = 0;
    const Level level = Measure(samples);
    float factor = m_options.AdaptiveGain ? Adapt(level, samples.size()) : 1;
    if (m_options.NoiseGate && level.rms < m_options.NoiseGateRms)
        factor = std::min(factor, m_options.MinimumGain) * m_options.NoiseGateAttenuation;
    factor *= m_options.GainMultiplier;
    if (m_options.Limiter && factor * level.peak > m_options.LimiterThreshold)
        factor = m_options.LimiterThreshold / std::max(level.peak, Silence);
    for (float& sample : samples)
        sample = std::clamp(factor * sample, -1.0f, 1.0f);
    m_level = Measure(samples);
}

SharedVoiceGain::Level SharedVoiceGain::Measure(std::span<const float> samples) {
    float peak = 0;
    double squares = 0;
    for (const float sample : samples) {
        peak = std::max(peak, std::abs(sample));
        squares += double(sample) * sample;
    }
    return {peak, float(std::sqrt(squares / double(samples.size())))};
}

/// Moves the gain towards the one that the frame would need, without letting its peak pass the limiter's threshold.
float SharedVoiceGain::Adapt(Level level, size_t count) {
    const auto within = [this](float gain) { return std::clamp(gain, m_options.MinimumGain, m_options.MaximumGain); };
    float desired = within(m_options.TargetRms / std::max(level.rms, Silence));
    if (level.peak > Silence && m_options.GainMultiplier > 0)
        desired = std::min(desired, std::max(m_options.MinimumGain,
                                             m_options.LimiterThreshold / (level.peak * m_options.GainMultiplier)));
    const float milliseconds = desired < m_gain ? m_options.AttackMilliseconds : m_options.ReleaseMilliseconds;
    const float share = 1 - std::exp(-(float(count) / SampleRate) / (milliseconds / 1000));
    m_gain = within(m_gain + std::clamp(share, 0.01f, 1.0f) * (desired - m_gain));
    return m_gain;
}

} // namespace Dravelin
