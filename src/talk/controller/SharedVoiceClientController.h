#pragma once

#include "core/Throttle.h"
#include "engine/scene/Component.h"
#include "net/Neighbours.h"
#include "talk/controller/ClientVoiceNegotiation.h"
#include "talk/controller/SharedVoiceGrants.h"
#include "talk/controller/SharedVoiceListening.h"
#include "talk/controller/SharedVoiceMicrophone.h"
#include "talk/controller/SharedVoiceRouting.h"

namespace Dravelin::ClientVoice {

/// The voice of the room that the player is in. It agrees with the room on the older voice or the shared one. For the
/// shared one it gets a session from the room, and a new one whenever the player's place or the audience changes; while
/// there is one it plays the others, and opens the microphone when that is asked for and allowed. The main scene holds
/// the one instance. Main thread only.
class SharedVoiceClientController : public Component, public VoiceNeighbour {
    Q_OBJECT
    SCENE_INSTANCE(SharedVoiceClientController, active)

public:
    static constexpr const char* Incompatible = "نسخهٔ سیستم صوت سرور با این کلاینت سازگار نیست.";

    /// Whether the present room speaks the shared voice. The older one is silent then.
    static bool UsesSharedAudio() { return active && active->Mode() == ClientVoiceMode::SharedPorts; }

    // ZVoip, the settings and the listening buttons ask these first. False when the present room does not speak the
    // shared voice: then the older one acts.

    /// Also true while it is not known yet which voice the room speaks.
    static bool TryToggleMicrophone();
    static bool TryStopMicrophone();
    static bool TrySetMicrophone(bool enabled);
    static bool TryToggleSpeakerRoute();
    static bool TrySetSpeakerRoute(bool speaker);
    static bool TrySetGain(bool adaptive, float multiplier);
    /// True as well while the room speaks no known voice yet.
    static bool TryStartManagedListen(RoomConnection& room, bool publicOnly);
    /// Runs what records and sends on the older voice. False, without a run, while a message that may take the right to
    /// speak waits to be handled.
    static bool TrySpeak(const Action& speak);

    // These do nothing in any other room.
    static void ApplyAppGainPreset(bool enabled);
    static void ApplyHardwareAgc(bool enabled);
    /// Forgets what that seat has said so far.
    static void SpeakerClosed(int seat);

    static bool NewAdaptiveGainEnabled();
    static float NewGainMultiplier();
    /// The microphone is open, or opens again by itself as soon as it can: after a move, or with a new audience.
    static bool IsMicrophoneWanted();

    /// Names who may hear whom at present. Each change after the first ends the session and begins another.
    static void ObserveAudience(const QString& signature);

    /// Whether the settings of the shared voice are the ones to show: those of the room or, before there is one, of the
    /// lobby.
    static bool UsesSharedSettings();

    ClientVoiceMode Mode() const { return m_negotiation.Mode(); }
    bool IsRegistered() const { return m_transport.IsRegistered(); }
    /// Why there is no voice; empty once it is there, or when the player has asked for it again.
    const QString& FailureCode() const { return m_failure; }
    /// The voice has failed. It may come back by itself, and is asked for anew at a press of either button.
    bool IsDown() const { return !m_failure.isEmpty() && (m_place || m_listening); }
    bool AdminRequested() const { return m_listening.has_value(); }
    /// The listener id that the room has given for that; -1 without one.
    int AdminSeat() const { return m_listening ? m_listening->Seat().value_or(Seats::None) : Seats::None; }

    void BaseConnected(ServerConnection& lobby) override;
    void BaseAuthenticated(ServerConnection& lobby) override;
    void BaseCapabilities(ServerConnection& lobby, const QString& payload) override;
    void RoomConnected(RoomConnection& room) override;
    void RoomAuthenticated(RoomConnection& room) override;
    void RoomCapabilities(RoomConnection& room, const QString& payload) override;
    void RoomSession(RoomConnection& room, const QString& payload) override;
    void HandleListenToRoom2Reply(RoomConnection& room, const QStringList& fields) override;
    void StartRoomAudio(RoomConnection& room, int seat) override;
    void StopRoomAudio(RoomConnection& room) override;
    void RetireRoom(RoomConnection& room) override;
    void AudienceChanged(RoomConnection& room) override;
    void TryHandleMicrophoneClose(RoomConnection& room, int seat, bool isEcho) override;
    bool OwnsRoomAudio(const RoomConnection& room) const override;
    /// Holds back the older voice, too.
    CaptureHold HoldCaptureForRoomMessage() override { return m_transport.CaptureHold(); }
    void CaptureControlFailed(RoomConnection& room) override;

protected:
    void OnCreated() override;
    void OnFrame() override;
    void OnPaused(bool paused) override;
    void OnDestroyed() override;

private:
    /// The one that acts for the present room; null when that does not speak the shared voice.
    static SharedVoiceClientController* Selected() { return UsesSharedAudio() ? active.data() : nullptr; }

    // SharedVoiceClientController.cpp: the room, and the player's place in it.
    void SelectProfile();
    void FollowPlace();
    void StartListening(bool publicOnly);
    void FollowListening(const SharedVoiceListening::Change& change);
    void StopListening();

    // SharedVoiceSessions.cpp
    void AskForSession(bool renew);
    void SendDueRequest();
    void Accept(SharedVoiceSession session);
    void Open(SharedVoiceSession session);
    void FenceAudience();
    /// Ends the session; a microphone that is wanted opens again with the next.
    void CloseTransport();
    /// Ends the session, and lets go of the phone's devices.
    void EndSession();
    void StopEverything();
    void Fail(const QString& code);

    void TickAudio();
    void AwaitRelay(const SharedVoiceTransport& transport);
    /// Why nobody is to be heard at present; empty when the table is.
    const char* SilenceReason() const;

    // SharedVoiceButtons.cpp: what the player does.
    static void InstallHooks();
    void ToggleMicrophone();
    void ConnectAgain();
    bool CanCapture() const;
    void ChooseRoute(SharedVoiceRoute route);

    QPointer<RoomConnection> m_room;
    ClientVoiceNegotiation m_negotiation;
    QPointer<ServerConnection> m_lobby;
    ClientVoiceNegotiation m_lobbyNegotiation;

    /// The seat or viewer id for which there is to be voice.
    std::optional<int> m_place;
    std::optional<SharedVoiceListening> m_listening;
    QString m_audience;

    SharedVoiceGrants m_grants;
    /// A relay or a room that stays silent is not asked for a new session every few seconds.
    Throttle m_rescue{30};
    /// A session that came before the player's place was known.
    std::optional<SharedVoiceSession> m_waitingSession;
    QString m_failure;

    SharedVoiceTransportOwner m_transport;
    SharedVoiceSpeakers m_speakers;
    SharedVoiceRouting m_routing{m_speakers};
    SharedVoiceMicrophone m_microphone{m_transport};
};

} // namespace Dravelin::ClientVoice
