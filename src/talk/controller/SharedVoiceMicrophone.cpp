/*
 * Opens, keeps and closes the recording of the player's voice. Serve calls Open while there is no
 * pump; that leads to Record once the device has started, to AwaitDevice while it needs time, or
 * to GiveUp. Interrupt keeps the wish to speak, so a later Serve opens again, while Close drops
 * it. Abort leaves the stopped pump in place for Serve to notice.
 */
#include "talk/controller/SharedVoiceMicrophone.h"

#include "core/Log.h"
#include "talk/room/ZVoip.h"

namespace Dravelin::ClientVoice {
namespace {

constexpr double SecondsBetweenAttempts = 0.1;

/// Throws std::invalid_argument when the game server's voice settings and the session do not fit together.
std::unique_ptr<SharedVoicePacketizer> MakePacketizer(const SharedVoiceSession& session) {
    const ZVoip& settings = *ZVoip::instance;
    const int frames = settings.OpusFrameCountSend;
    if (frames < session.minFramesPerPacket || frames > session.maxFramesPerPacket)
        throw std::invalid_argument("Unsupported voice packet duration.");
    return std::make_unique<SharedVoicePacketizer>(session.seat, frames, session.maxPacketBytes, settings.OpusBitrate,
                                                   settings.complexity);
}

} // namespace

void SharedVoiceMicrophone::Close() {
    // Read before Interrupt empties m_pump. Interrupt reports a microphone that was open, the end
    // of this method one that was only wanted, so SetActivated(false) is called once in either
    // case.
    const bool wasAwaited = std::exchange(m_isWanted, false) && !m_pump;
    m_wait.reset();
    Interrupt();
    // The room is told of one that never opened, too.
    if (wasAwaited)
        ZVoip::instance->SetActivated(false);
}

void SharedVoiceMicrophone::Interrupt() {
    // Sending is sealed before the pump is destroyed, so that nothing leaves while the recording
    // is taken down.
    m_transport.SealSending();
    // Otherwise the open microphone is that of the older voice.
    const bool wasOpen = std::exchange(m_pump, nullptr) != nullptr;
    // The pump reads from a source made by this input and has been destroyed by now.
    if (m_input)
        std::exchange(m_input, nullptr)->Stop();
    if (wasOpen)
        ZVoip::instance->SetActivated(false);
}

void SharedVoiceMicrophone::Abort() {
    m_transport.SealSending();
    if (m_pump)
        m_pump->Stop();
}

void SharedVoiceMicrophone::SetOptions(const SharedVoiceInputOptions& options) {
    if (m_pump)
        m_pump->SetOptions(options);
}

void SharedVoiceMicrophone::Serve(SharedVoiceInput& input) {
    if (!m_pump)
        return Open(input);
    if (m_pump->IsCompleted() || !input.IsRunning())
        return GiveUp("دریافت صدای میکروفن متوقف شد؛ دوباره آن را فعال کنید.");
    m_transport.Authorization().Renew();
    m_pump->SetSmartSend(ZVoip::instance->SmartSend);
    ZVoip::instance->ShowLevel(m_pump->Peak());
}

void SharedVoiceMicrophone::Open(SharedVoiceInput& input) {
    if (m_wait && Time::Real() < m_wait->nextAttempt)
        return;
    try {
        // Made before the device is started, so settings that do not fit the session fail without
        // a recording.
        auto packetizer = MakePacketizer(m_transport.Session());
        // Kept before Start, so that Close also stops a device whose start is pending or has
        // failed.
        m_input = &input;
        if (input.Start(true))
            return Record(input, std::move(packetizer));
    } catch (const std::exception&) {
        Log::CurrentError("Voice");
        return GiveUp("تنظیمات یا کتابخانهٔ میکروفن جدید قابل استفاده نیست.");
    }
    const std::string_view error = input.LastError();
    if (error == "MicrophoneStartPending" || error == "MicrophoneReleasePending")
        AwaitDevice(error);
    else if (error == "MicrophonePermissionRequired")
        GiveUp("پس از تأیید مجوز، میکروفن را دوباره فعال کنید.");
    else
        GiveUp("میکروفن راه‌اندازی نشد؛ دستگاه ورودی را بررسی کنید.");
}

void SharedVoiceMicrophone::Record(SharedVoiceInput& input, std::unique_ptr<SharedVoicePacketizer> packetizer) {
    auto source = input.CreateThreadSource();
    // Caught in Open, whose GiveUp stops the device that has just started.
    if (!source)
        throw std::runtime_error("MicrophoneReaderUnavailable");
    SharedVoiceCaptureAuthorization& authorization = m_transport.Authorization();
    const quint64 session = authorization.BeginSession();
    authorization.Renew();
    // The pump ends before its transport does.
    const auto send = [transport = m_transport.Current()](QByteArrayView payload, int frames, auto created) {
        transport->TrySendAudio(payload, frames, created);
    };
    m_pump = std::make_unique<SharedVoiceCapturePump>(std::move(source), std::move(packetizer), authorization, session,
                                                      send, input.Options());
    m_pump->SetSmartSend(ZVoip::instance->SmartSend);
    m_wait.reset();
    ZVoip::instance->SetActivated(true);
}

void SharedVoiceMicrophone::AwaitDevice(std::string_view reason) {
    const double now = Time::Real();
    // Another reason starts the clock again: after 1.5 seconds of waiting for a release, a pending
    // start still gets its full 8 seconds.
    if (!m_wait || m_wait->reason != reason)
        m_wait = {reason, now};
    m_wait->nextAttempt = now + SecondsBetweenAttempts;
    const bool isStarting = reason == "MicrophoneStartPending";
    if (now - m_wait->since < (isStarting ? LongestStart : LongestRelease))
        return;
    GiveUp(
        isStarting
            ? "راه‌اندازی میکروفن بیش از حد طول کشید؛ دوباره آن را فعال کنید."
            : "ضبط قبلی میکروفن آزاد نشد؛ پس از چند لحظه میکروفن را دوباره فعال کنید.");
}

void SharedVoiceMicrophone::GiveUp(const QString& notice) {
    // Drops the wish as well, or the next frame would try again and show the same notice.
    Close();
    ZVoip::RefuseMicrophone(notice);
}

} // namespace Dravelin::ClientVoice
