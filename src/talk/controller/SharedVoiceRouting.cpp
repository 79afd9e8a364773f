/*
 * Gets the phone's audio devices ready, applies the chosen route to microphone and loudspeakers,
 * and watches whether it took effect. Prepare is repeated until the input is ready or m_failure is
 * set; Observe then compares the choice with what the devices report. The route is held both in
 * m_options and in the static chosen, from which the next object starts, so the two have to change
 * together.
 */
#include "talk/controller/SharedVoiceRouting.h"

#include "core/Time.h"
#include "engine/platform/Platform.h"
#include "ui/Toast.h"
#include "voice/capture/SharedVoiceControlScope.h"

namespace Dravelin::ClientVoice {
namespace {

constexpr double LongestConfirmation = 2;
constexpr double LongestRecovery = 3;
constexpr const char* RouteRefused = "تغییر مسیر پخش صدا انجام نشد.";

} // namespace

void SharedVoiceRouting::Prepare() {
    // A failure lasts only until the next call, but the clock in m_waitingSince runs on until the
    // devices are ready or Release is called.
    m_failure.clear();
    if (Input())
        return m_waitingSince.reset();
    if (!m_input)
        m_input = std::make_unique<SharedVoiceInput>(Platform::Current().voice, m_options);
    if (!m_input->PrepareRoute()) {
        const std::string_view error = m_input->LastError();
        if (error == "AudioRoutePreparing")
            return Await(LongestPreparation);
        if (error == "MicrophoneReleasePending")
            return Await(LongestRelease);
        m_failure = "voice-route-start-failed";
        return;
    }
    m_waitingSince.reset();
    // The player may have chosen another meanwhile.
    if (!Apply(m_options.Route))
        Toast::Show(RouteRefused);
}

void SharedVoiceRouting::Await(double limit) {
    // One clock serves both limits: after 3 seconds of preparing, a pending release is past its 2
    // seconds at once.
    if (!m_waitingSince)
        m_waitingSince = Time::Real();
    if (Time::Real() - *m_waitingSince > limit)
        m_failure = "voice-route-handoff-timeout";
}

void SharedVoiceRouting::Release() {
    m_input.reset();
    m_waitingSince.reset();
    m_recoveringSince.reset();
    m_unconfirmedSince.reset();
    // Lets both notices appear again with the next input.
    m_inputNotice = m_outputNotice = {};
}

void SharedVoiceRouting::SetGain(bool adaptive, float multiplier) {
    // Stored even without an input, because Prepare creates the input from these options.
    m_options.AdaptiveGain = adaptive;
    m_options.GainMultiplier = multiplier;
    if (m_input)
        m_input->SetGain(adaptive, multiplier);
}

void SharedVoiceRouting::SetHardwareAgc(bool enabled) {
    m_options.HardwareAgc = enabled;
    if (m_input)
        m_input->SetHardwareAgc(enabled);
}

SharedVoiceRoute SharedVoiceRouting::NextRoute() const {
    using enum SharedVoiceRoute;
    const bool hasHeadset = Platform::Current().voice->HasConnectedHeadset();
    if (m_options.Route == Speaker)
        return hasHeadset ? Headset : Earpiece;
    // From Auto or Headset this gives Speaker with a headset connected and Earpiece without one;
    // from Earpiece it gives Speaker either way.
    return hasHeadset || m_options.Route == Earpiece ? Speaker : Earpiece;
}

void SharedVoiceRouting::Choose(SharedVoiceRoute route) {
    const SharedVoiceRoute previous = std::exchange(m_options.Route, route);
    chosen = route;
    // Before the devices are ready the choice is only stored, and Prepare applies it later.
    if (!Input() || Apply(route))
        return;
    chosen = m_options.Route = previous;
    // One of the two devices may have taken the new route already, so both are set back.
    Apply(previous);
    Toast::Show(RouteRefused);
}

bool SharedVoiceRouting::Apply(SharedVoiceRoute route) {
    m_unconfirmedSince.reset();
    // Called on its own line so that the loudspeakers get the route even if the input refuses it.
    // Needs an m_input, which both callers make sure of.
    const bool isInputRouted = m_input->SetRoute(route);
    return (!m_speakers.Output() || m_speakers.Output()->SetRoute(route)) && isInputRouted;
}

void SharedVoiceRouting::Observe() {
    ObserveFocus();
    SharedVoiceOutputPump* output = m_speakers.Output();
    if (const auto restored = output ? output->TakeRouteFailure() : std::nullopt) {
        // The output has kept its earlier route, so the stored choice and the microphone go back
        // to it too.
        chosen = m_options.Route = *restored;
        if (m_input)
            m_input->SetRoute(*restored);
        Toast::Show("تغییر مسیر پخش صدا انجام نشد؛ خروجی قبلی حفظ شد.");
    }
    m_inputNotice.Follow(m_input && m_input->RouteChangeFailed(),
                         "تنظیم مسیر میکروفن انجام نشد؛ خروجی صدا را دوباره انتخاب کنید.");

    if (output && output->ActualRoute())
        m_isSpeakerOn = output->ActualRoute() == SharedVoiceRoute::Speaker;
    // Time during an interruption does not count towards the 2 seconds allowed for a confirmation.
    if (!output || output->RouteConfirmed() || IsInterrupted())
        m_unconfirmedSince.reset();
    else if (!m_unconfirmedSince)
        m_unconfirmedSince = Time::Real();
    m_outputNotice.Follow(
        m_unconfirmedSince && Time::Real() - *m_unconfirmedSince > LongestConfirmation,
        "خروجی انتخاب‌شده هنوز فعال نشده است؛ دوباره خروجی صدا را انتخاب کنید.");
}

void SharedVoiceRouting::Notice::Follow(bool hasReason, const char* text) {
    if (!std::exchange(isShown, hasReason) && hasReason)
        Toast::Show(text);
}

bool SharedVoiceRouting::RecoverFocus() {
    if (!IsInterrupted())
        return false;
    // A press while a recovery is running is used up as well, without a second request.
    if (m_recoveringSince || SharedVoiceControlScope::IsApplyingControl())
        return true;
    // IsInterrupted was true, so there is an m_input.
    if (m_input->RequestAudioFocusRecovery())
        m_recoveringSince = Time::Real();
    else
        Toast::Show("صدای اتاق فعلاً در دسترس نیست؛ پس از پایان تماس یا پخش برنامهٔ دیگر، دوباره تلاش کنید.");
    return true;
}

void SharedVoiceRouting::ObserveFocus() {
    using enum ISharedVoiceCapture::FocusRecovery;
    if (!m_recoveringSince)
        return;
    const auto status = m_input ? m_input->AudioFocusRecoveryStatus() : Failed;
    // None and Pending are both waited for, up to 3 seconds, and then told as a failure; Done and
    // Failed are told at once.
    if ((status == None || status == Pending) && Time::Real() - *m_recoveringSince < LongestRecovery)
        return;
    m_recoveringSince.reset();
    Toast::Show(status == Done ? "صدای اتاق بازیابی شد؛ میکروفن را دوباره باز کنید."
                               : "بازیابی صدا انجام نشد؛ پس از پایان تماس یا پخش برنامهٔ دیگر، دوباره تلاش کنید.");
}

} // namespace Dravelin::ClientVoice
