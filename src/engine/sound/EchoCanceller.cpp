#include "engine/sound/EchoCanceller.h"

// Debian 12 has version 0.3 of the library, Debian 13 version 1.3.
#if __has_include(<webrtc/modules/audio_processing/include/audio_processing.h>)
#define DRAVELIN_OLD_AUDIO_PROCESSING
#include <webrtc/modules/audio_processing/include/audio_processing.h>
#else
#include <modules/audio_processing/include/audio_processing.h>
#endif

#include <stdexcept>

namespace Dravelin {

namespace {

/// From handing a block to the speakers until the microphone hears it, roughly. The canceller finds out by itself how
/// long it really is, and sooner when this is near.
constexpr int UsualDelayMilliseconds = 60;

const webrtc::StreamConfig Format(48'000, 1);

void Check(int result) {
    if (result != webrtc::AudioProcessing::kNoError)
        throw std::runtime_error("The microphone's sound cannot be processed: " + std::to_string(result));
}

} // namespace

#ifdef DRAVELIN_OLD_AUDIO_PROCESSING

EchoCanceller::EchoCanceller(bool cancelsEcho, bool suppressesNoise) {
    // The first two belong together: with only one of them, a delay that differs from the usual leaves most of the
    // echo.
    webrtc::Config config;
    config.Set<webrtc::ExtendedFilter>(new webrtc::ExtendedFilter(true));
    config.Set<webrtc::DelayAgnostic>(new webrtc::DelayAgnostic(true));
    config.Set<webrtc::ExperimentalAgc>(new webrtc::ExperimentalAgc(false));
    m_processing.reset(webrtc::AudioProcessing::Create(config));
    if (!m_processing)
        throw std::runtime_error("The microphone's sound cannot be processed.");
    Check(m_processing->high_pass_filter()->Enable(true));
    Check(m_processing->echo_cancellation()->set_suppression_level(webrtc::EchoCancellation::kModerateSuppression));
    Check(m_processing->echo_cancellation()->Enable(cancelsEcho));
    Check(m_processing->noise_suppression()->set_level(webrtc::NoiseSuppression::kHigh));
    Check(m_processing->noise_suppression()->Enable(suppressesNoise));
    Check(m_processing->gain_control()->set_mode(webrtc::GainControl::kAdaptiveDigital));
}

void EchoCanceller::SetGainControl(bool enabled) {
    if (m_processing->gain_control()->is_enabled() != enabled)
        Check(m_processing->gain_control()->Enable(enabled));
}

#else

EchoCanceller::EchoCanceller(bool cancelsEcho, bool suppressesNoise)
    : m_processing(webrtc::AudioProcessingBuilder().Create()) {
    if (!m_processing)
        throw std::runtime_error("The microphone's sound cannot be processed.");
    webrtc::AudioProcessing::Config config;
    config.high_pass_filter.enabled = true;
    config.echo_canceller.enabled = cancelsEcho;
    config.noise_suppression.enabled = suppressesNoise;
    config.noise_suppression.level = config.noise_suppression.kHigh;
    config.gain_controller1.mode = config.gain_controller1.kAdaptiveDigital;
    config.gain_controller1.analog_gain_controller.enabled = false;
    m_processing->ApplyConfig(config);
}

void EchoCanceller::SetGainControl(bool enabled) {
    webrtc::AudioProcessing::Config config = m_processing->GetConfig();
    if (config.gain_controller1.enabled != enabled) {
        config.gain_controller1.enabled = enabled;
        m_processing->ApplyConfig(config);
    }
}

#endif

EchoCanceller::~EchoCanceller() = default;

void EchoCanceller::AddPlayed(Block played) {
    float* block = played.data();
    Check(m_processing->ProcessReverseStream(&block, Format, Format, &block));
}

void EchoCanceller::Process(Block recorded) {
    float* block = recorded.data();
    Check(m_processing->set_stream_delay_ms(UsualDelayMilliseconds));
    Check(m_processing->ProcessStream(&block, Format, Format, &block));
}

} // namespace Dravelin
