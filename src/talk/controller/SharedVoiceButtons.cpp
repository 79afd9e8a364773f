// What the player does about the shared voice, with the room's buttons and in the settings.

#include "engine/platform/Platform.h"
#include "engine/sound/AndroidNativeSound.h"
#include "talk/controller/SharedVoiceClientController.h"
#include "talk/room/MicrophoneRight.h"
#include "talk/room/ZVoip.h"

namespace Dravelin::ClientVoice {
namespace {

constexpr float HighestGain = 16;

} // namespace

void SharedVoiceClientController::InstallHooks() {
    using Hooks = SharedVoiceLegacyHooks;
    Hooks::IsSelected = UsesSharedAudio;
    Hooks::Capture = TrySetMicrophone;
    Hooks::SpeakerRoute = TrySetSpeakerRoute;
    Hooks::Gain = TrySetGain;
    Hooks::Adaptive = NewAdaptiveGainEnabled;
    Hooks::Multiplier = NewGainMultiplier;
    Hooks::Speaker = [] { return active && active->m_routing.IsSpeakerOn(); };
    Hooks::LegacyReady = [] { return Platform::Current().voice->IsCaptureReleased(); };
}

bool SharedVoiceClientController::TryToggleMicrophone() {
    if (!active->m_room || active->Mode() == ClientVoiceMode::PerStream)
        return false;
    if (active->Mode() == ClientVoiceMode::Failed)
        ZVoip::RefuseMicrophone(Incompatible);
    else if (!UsesSharedAudio())
        ZVoip::RefuseMicrophone("تنظیمات اتصال صوت هنوز آماده نیست.");
    else
        active->ToggleMicrophone();
    return true;
}

void SharedVoiceClientController::ToggleMicrophone() {
    if (m_microphone.IsWanted())
        return m_microphone.Close();
    if (!m_place || !Seats::IsSeat(*m_place))
        return ZVoip::RefuseMicrophone("میکروفن برای این نوع عضویت فعال نیست.");
    if (!MicrophoneRight::instance->isFree || m_routing.RecoverFocus())
        return;
    m_microphone.Want();
    if (IsDown() || !m_transport.Current())
        ConnectAgain();
}

void SharedVoiceClientController::ConnectAgain() {
    m_failure.clear();
    CloseTransport();
    AskForSession(true);
}

bool SharedVoiceClientController::TryStopMicrophone() {
    if (!Selected())
        return false;
    active->m_microphone.Close();
    return true;
}

bool SharedVoiceClientController::TrySetMicrophone(bool enabled) {
    if (!enabled)
        return TryStopMicrophone();
    if (!Selected())
        return false;
    if (!active->m_microphone.IsWanted() && !active->m_routing.IsInterrupted())
        active->ToggleMicrophone();
    return true;
}

bool SharedVoiceClientController::IsMicrophoneWanted() {
    return Selected() && active->m_microphone.IsWanted();
}

bool SharedVoiceClientController::CanCapture() const {
    return ZVoip::instance->GameFocus && !m_routing.IsInterrupted() && m_transport.Session().canTransmit &&
           m_room->isAuthenticated && MicrophoneRight::instance->isFree;
}

bool SharedVoiceClientController::TryToggleSpeakerRoute() {
    if (!Selected())
        return false;
    if (active->IsDown())
        active->ConnectAgain();
    else if (!active->m_routing.RecoverFocus())
        active->ChooseRoute(active->m_routing.NextRoute());
    return true;
}

bool SharedVoiceClientController::TrySetSpeakerRoute(bool speaker) {
    if (!Selected())
        return false;
    active->ChooseRoute(speaker ? SharedVoiceRoute::Speaker : SharedVoiceRoute::Earpiece);
    return true;
}

void SharedVoiceClientController::ChooseRoute(SharedVoiceRoute route) {
    m_routing.Choose(route);
    if (!m_transport.Current())
        AskForSession(true);
}

bool SharedVoiceClientController::TrySetGain(bool adaptive, float multiplier) {
    if (!Selected())
        return false;
    if (std::isfinite(multiplier)) {
        active->m_routing.SetGain(adaptive, std::clamp(multiplier, 0.0f, HighestGain));
        active->m_microphone.SetOptions(active->m_routing.Options());
    }
    return true;
}

void SharedVoiceClientController::ApplyAppGainPreset(bool enabled) {
    if (TrySetGain(enabled, SharedVoiceInputOptions::PresetMultiplier(enabled)))
        AndroidNativeSound::instance->ShowSharedVoiceProfile(true, NewGainMultiplier());
}

void SharedVoiceClientController::ApplyHardwareAgc(bool enabled) {
    if (Selected())
        active->m_routing.SetHardwareAgc(enabled);
}

bool SharedVoiceClientController::NewAdaptiveGainEnabled() {
    return active && active->m_routing.Options().AdaptiveGain;
}

float SharedVoiceClientController::NewGainMultiplier() {
    return active ? active->m_routing.Options().GainMultiplier : SharedVoiceInputOptions().GainMultiplier;
}

} // namespace Dravelin::ClientVoice
