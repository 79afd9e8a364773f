// How SharedVoiceClientController gets its sessions, keeps them and ends them.

#include "core/Log.h"
#include "core/Rest.h"
#include "protocol/messages/Message.h"
#include "talk/controller/SharedVoiceClientController.h"
#include "talk/room/ZVoip.h"
#include "ui/Toast.h"
#include "voice/wire/SharedVoiceReplies.h"

namespace Dravelin::ClientVoice {
namespace {

constexpr qsizetype LongestReply = 8192;
/// So much received speech is handled in one frame.
constexpr int MostFramesAtOnce = 64;
constexpr const char* NoAnswer = "voice-session-timeout";

} // namespace

void SharedVoiceClientController::AskForSession(bool renew) {
    if (!UsesSharedAudio() || !m_room->isAuthenticated || (!m_place && !m_listening))
        return;
    // The wish stays in m_grants if it cannot be sent now, and OnFrame tries again.
    m_grants.Want(renew);
    SendDueRequest();
}

void SharedVoiceClientController::SendDueRequest() {
    // Checked before TakeDue, which would use up the wish: without the focus it is kept for a
    // later frame.
    if (!ZVoip::instance->GameFocus || (!m_place && !m_listening))
        return;
    if (const std::optional<bool> renew = m_grants.TakeDue()) {
        Log::Info("Voice", *renew ? "A new session is asked for." : "A session is asked for.");
        m_room->SendAsyncFrame(Message::CreateMessageVoiceTransportSession(*renew));
    }
}

void SharedVoiceClientController::RoomSession(RoomConnection& room, const QString& payload) {
    if (m_room != &room || !UsesSharedAudio())
        return;
    // A payload over the limit is not parsed at all and ends like an unreadable one.
    auto reply = payload.size() <= LongestReply ? ParseRecord<VoiceSessionReply>(payload) : std::nullopt;
    if (!reply || reply->version != 1)
        return Fail("voice-session-invalid");

    const QString& status = reply->status;
    // A "ready" without a session matches no other branch and fails as invalid.
    if (status == "ready" && reply->session) {
        Accept(std::move(*reply->session));
    } else if (status == "no-membership" || status == "revoked") {
        Log::Info("Voice", "The room grants no session: " + status);
        // Leaves m_grants alone. A player with a place, or a listener, may still get a session,
        // but after 8 seconds without one OnFrame fails with NoAnswer.
        EndSession();
        if (m_place || m_listening)
            m_grants.Expect();
    } else if (status == "legacy" || status == "capability-required" || status == "unauthorized" ||
               status == "invalid-request") {
        Fail("voice-session-rejected");
    } else {
        Fail("voice-session-invalid");
    }
}

void SharedVoiceClientController::Accept(SharedVoiceSession session) {
    if (!session.TryValidate(QHostAddress(m_room->roomDetail.IP)))
        return Fail("voice-session-invalid");
    // A repeated grant is ignored; Open would otherwise tear down a transport that may be running
    // on that same session.
    if (m_grants.WasUsed(session))
        return;
    const std::optional<int> place = m_listening ? m_listening->Seat() : m_place;
    // A listener has no place in the room, so a session that may transmit cannot be meant for one.
    if (place && m_listening && session.canTransmit)
        return Fail("voice-membership-mismatch");
    // An empty place differs from every seat. A session for seat 5 is kept while the player is at
    // seat 3 or at none, but only with a place does the wait for a fitting one begin.
    if (place != session.seat) {
        Log::Info("Voice",
                  QString("Session %1: kept until the player is at seat %2").arg(session.sessionId).arg(session.seat));
        m_waitingSession = std::move(session);
        if (place)
            m_grants.Expect();
        return;
    }
    m_waitingSession.reset();
    Open(std::move(session));
}

void SharedVoiceClientController::Open(SharedVoiceSession session) {
    CloseTransport();
    // Marked before the attempt, so a session whose start throws is not tried again.
    m_grants.MarkUsed(session);
    Log::Info("Voice", QString("Session %1: granted for seat %2").arg(session.sessionId).arg(session.seat));
    try {
        m_transport.Open(std::move(session), QHostAddress(m_room->roomDetail.IP));
        m_speakers.Begin(*m_transport.Current(), m_transport.Session(), m_routing.Options().Route);
    } catch (const std::exception&) {
        Log::CurrentError("Voice");
        return Fail("voice-start-failed");
    }
    // The wait for the room ends here, though the relay has yet to answer; AwaitRelay follows
    // that.
    m_grants.Settle();
}

void SharedVoiceClientController::FenceAudience() {
    if (!UsesSharedAudio() || !m_transport.Current())
        return;
    // Closes at once instead of when the new session arrives, so there is no voice in between. The
    // wish to speak survives, and the microphone opens again in the new session.
    CloseTransport();
    AskForSession(true);
}

void SharedVoiceClientController::CloseTransport() {
    // The pump sends through a pointer to the transport, so it has to end first.
    m_microphone.Interrupt();
    m_transport.Close();
    m_speakers.End();
}

void SharedVoiceClientController::EndSession() {
    // Drops the wish too, unlike CloseTransport. It has to come before Release, which destroys the
    // input that the microphone points to.
    m_microphone.Close();
    CloseTransport();
    m_routing.Release();
    m_waitingSession.reset();
}

void SharedVoiceClientController::StopEverything() {
    StopListening();
    EndSession();
    m_place.reset();
    m_grants.StartAfresh();
}

void SharedVoiceClientController::Fail(const QString& code) {
    EndSession();
    m_grants.Settle();
    // The session is ended on every call, but the same code is told only once until m_failure
    // changes or TickAudio clears it.
    if (std::exchange(m_failure, code) == code)
        return;
    Toast::Show(
        code == "voice-negotiation-invalid"
            ? "نسخهٔ سیستم صوت سرور با این کلاینت سازگار نیست؛ سرور باید به‌روزرسانی شود."
            : "راه‌اندازی صدای جدید انجام نشد؛ اتصال صوت را دوباره فعال کنید.");
    Log::Warning("Voice", "Shared voice unavailable: " + code);
}

void SharedVoiceClientController::OnFrame() {
    // Comes before the checks, so that retired transports also go after the room has been left.
    m_transport.Tidy();
    if (!m_room || !m_room->isConnected || !UsesSharedAudio())
        return;
    // Also until it has opened, or the player would talk into a closed one.
    if (m_microphone.IsWanted())
        Rest::PutOff();
    if (m_listening)
        FollowListening(m_listening->Tick());
    SendDueRequest();
    // TakeOverdue comes first and ends the wait even when the transport is registered, in which
    // case nothing fails.
    if (m_grants.TakeOverdue() && !m_transport.IsRegistered()) {
        // The player is told to press a button first, which would do something else if the voice were back already.
        m_rescue.Pause();
        return Fail(NoAnswer);
    }
    // Without a transport only a missing answer is followed by another request from here; other
    // failures are not retried.
    if (m_transport.Current())
        TickAudio();
    else if (m_failure == NoAnswer && m_rescue.Pass())
        AskForSession(true);
}

const char* SharedVoiceClientController::SilenceReason() const {
    return m_routing.IsInterrupted() ? "a call"
           : !m_routing.Input()      ? "devices not ready"
                                     : ZVoip::instance->SilenceReason();
}

void SharedVoiceClientController::TickAudio() {
    SharedVoiceTransport& transport = *m_transport.Current();
    // An empty code is replaced by a general one, since Fail stores it and an empty m_failure
    // means that nothing is wrong.
    if (transport.State() == SharedVoiceTransportState::Faulted)
        return Fail(*transport.FailureCode() ? transport.FailureCode() : "voice-udp-failed");
    m_routing.Prepare();
    // Fail closes the transport, so nothing below may run after it.
    if (!m_routing.Failure().isEmpty())
        return Fail(m_routing.Failure());
    m_routing.Observe();

    m_speakers.FollowMembers();
    m_speakers.SetSilence(SilenceReason());
    if (m_speakers.HasFailed())
        return Fail("voice-playback-failed");
    transport.DrainReceived(MostFramesAtOnce, [this](const auto& frame) { m_speakers.Enqueue(frame); });

    if (!transport.IsRegistered())
        return AwaitRelay(transport);
    // From here on the same failure would be told again.
    m_failure.clear();
    // A player who may no longer speak loses the wish as well. If only the input is not ready, the
    // wish is kept and served in a later frame.
    if (m_microphone.IsWanted() && !CanCapture())
        m_microphone.Close();
    else if (m_microphone.IsWanted() && m_routing.Input())
        m_microphone.Serve(*m_routing.Input());
}

void SharedVoiceClientController::AwaitRelay(const SharedVoiceTransport& transport) {
    // Repeated in every frame without a registration. The wish stays, so the microphone opens
    // again if the relay answers before the timeout.
    m_microphone.Interrupt();
    const QString code = transport.FailureCode();
    if (code.isEmpty())
        return;
    // Only the step from no failure to a first one is told; a change from one code to another is
    // just stored.
    if (std::exchange(m_failure, code).isEmpty())
        Toast::Show("ارتباط صوت برقرار نشد؛ در حال تلاش مجدد است.");
    if (code != SharedVoiceTransport::RegistrationTimeout)
        return;
    // Or it would open by itself, however late the relay comes back.
    m_microphone.Close();
    // The relay may have forgotten the session.
    if (m_rescue.Pass())
        AskForSession(true);
}

} // namespace Dravelin::ClientVoice
