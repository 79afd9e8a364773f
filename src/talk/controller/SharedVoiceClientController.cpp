#include "talk/controller/SharedVoiceClientController.h"

#include "engine/sound/AndroidNativeSound.h"
#include "net/NetworkManager.h"
#include "talk/controls/SharedVoiceUserSettings.h"
#include "talk/older/RoomListening.h"
#include "talk/room/ZVoip.h"
#include "ui/Toast.h"

namespace Dravelin::ClientVoice {
namespace {

NetworkManager& Network() {
    return *NetworkManager::instance;
}

bool IsAtTable(std::optional<int> place) {
    return place && (Seats::IsPlayer(*place) || Seats::IsModerator(*place));
}

} // namespace

QML_COMPONENT(SharedVoiceClientController)

void SharedVoiceClientController::OnCreated() {
    // Owned by the scene. The links have it until OnDestroyed.
    Network().neighbours.voice = std::shared_ptr<VoiceNeighbour>(std::shared_ptr<void>(), this);
    InstallHooks();
}

void SharedVoiceClientController::OnDestroyed() {
    // Without the manager there is no link any more either, whose end has stopped everything.
    if (NetworkManager::instance) {
        StopEverything();
        Network().neighbours.voice = std::make_shared<VoiceNeighbour>();
    }
    m_negotiation = {};
}

void SharedVoiceClientController::OnPaused(bool paused) {
    if (!UsesSharedAudio())
        return;
    if (paused)
        EndSession();
    else
        AskForSession(true);
}

void SharedVoiceClientController::BaseConnected(ServerConnection& lobby) {
    m_lobby = &lobby;
    m_lobbyNegotiation = {};
}

void SharedVoiceClientController::BaseAuthenticated(ServerConnection& lobby) {
    if (m_lobby == &lobby)
        m_lobbyNegotiation.AuthenticationSucceeded();
}

void SharedVoiceClientController::BaseCapabilities(ServerConnection& lobby, const QString& payload) {
    if (m_lobby == &lobby)
        m_lobbyNegotiation.Observe(payload);
}

bool SharedVoiceClientController::UsesSharedSettings() {
    if (!active || !Network().isRuning)
        return true;
    if (active->m_room && active->m_room->isConnected && active->Mode() != ClientVoiceMode::Pending)
        return active->Mode() != ClientVoiceMode::PerStream;
    // An earlier lobby says nothing of a quick match, which has none.
    const bool isInLobby = active->m_lobby && active->m_lobby == Network().serverConnection;
    return !isInLobby || active->m_lobbyNegotiation.Mode() != ClientVoiceMode::PerStream;
}

void SharedVoiceClientController::RoomConnected(RoomConnection& room) {
    StopEverything();
    m_room = &room;
    m_negotiation = {};
    m_grants = {};
    m_failure.clear();
    m_audience.clear();
}

void SharedVoiceClientController::RoomCapabilities(RoomConnection& room, const QString& payload) {
    if (m_room != &room)
        return;
    if (!m_negotiation.Observe(payload))
        return Fail("voice-negotiation-invalid");
    SelectProfile();
    FollowPlace();
}

void SharedVoiceClientController::RoomAuthenticated(RoomConnection& room) {
    if (m_room != &room)
        return;
    m_negotiation.AuthenticationSucceeded();
    SelectProfile();
    FollowPlace();
}

void SharedVoiceClientController::SelectProfile() {
    if (Mode() == ClientVoiceMode::PerStream)
        AndroidNativeSound::instance->ShowSharedVoiceProfile(false, NewGainMultiplier());
    // The player may have changed them since the last room.
    SharedVoiceUserSettings::Get().Apply();
}

void SharedVoiceClientController::StartRoomAudio(RoomConnection& room, int seat) {
    if (m_room != &room)
        return;
    if (m_place != seat) {
        std::optional<SharedVoiceSession> early = std::exchange(m_waitingSession, std::nullopt);
        if (UsesSharedAudio() && !m_listening && IsAtTable(m_place) && IsAtTable(seat)) {
            CloseTransport();
            m_grants.StartAfresh();
        } else {
            StopEverything();
        }
        m_place = seat;
        if (early && early->seat == seat)
            m_waitingSession = std::move(early);
    }
    FollowPlace();
}

void SharedVoiceClientController::FollowPlace() {
    if (!m_place)
        return;
    if (Mode() == ClientVoiceMode::Failed)
        return Fail("voice-negotiation-invalid");
    if (Mode() != ClientVoiceMode::SharedPorts)
        return;
    if (m_place == Seats::None && !m_listening) {
        m_place.reset();
        StartListening(true);
    } else if (m_waitingSession) {
        Accept(*std::exchange(m_waitingSession, std::nullopt));
    } else if (!m_transport.Current()) {
        AskForSession(m_grants.WereAnyUsed());
    }
}

void SharedVoiceClientController::StopRoomAudio(RoomConnection& room) {
    if (m_room == &room)
        StopEverything();
}

void SharedVoiceClientController::RetireRoom(RoomConnection& room) {
    if (m_room != &room)
        return;
    StopEverything();
    if (Network().roomConnection == &room)
        return;
    m_room = nullptr;
    m_negotiation = {};
}

bool SharedVoiceClientController::OwnsRoomAudio(const RoomConnection& room) const {
    return m_room == &room && Mode() != ClientVoiceMode::PerStream;
}

void SharedVoiceClientController::TryHandleMicrophoneClose(RoomConnection& room, int seat, bool isEcho) {
    if (m_room == &room && !isEcho && seat == room.MyIDInRoom)
        ZVoip::instance->Deactive();
}

void SharedVoiceClientController::SpeakerClosed(int seat) {
    if (Selected())
        active->m_speakers.ResetSpeaker(seat);
}

bool SharedVoiceClientController::TrySpeak(const Action& speak) {
    return active->m_transport.Authorization().RunUnlessHeld(speak);
}

void SharedVoiceClientController::CaptureControlFailed(RoomConnection& room) {
    if (m_room != &room)
        return;
    m_microphone.Abort();
    // The older voice closes its microphone once that has stopped.
    if (Mode() == ClientVoiceMode::PerStream && AndroidNativeSound::instance)
        AndroidNativeSound::instance->SuspendLegacyCaptureForSharedVoice();
}

void SharedVoiceClientController::AudienceChanged(RoomConnection& room) {
    if (m_room == &room)
        FenceAudience();
}

void SharedVoiceClientController::ObserveAudience(const QString& signature) {
    SharedVoiceClientController* voice = Selected();
    if (!voice || voice->m_audience == signature)
        return;
    if (!std::exchange(voice->m_audience, signature).isEmpty())
        voice->FenceAudience();
}

// An administrator's listening.

bool SharedVoiceClientController::TryStartManagedListen(RoomConnection& room, bool publicOnly) {
    if (active->m_room != &room || active->Mode() == ClientVoiceMode::PerStream)
        return false;
    // A second press ends it.
    if (active->m_listening)
        active->StopListening();
    else
        active->StartListening(publicOnly);
    return true;
}

void SharedVoiceClientController::StartListening(bool publicOnly) {
    if (!UsesSharedAudio())
        return Toast::Show("تنظیمات صوت اتاق هنوز آماده نیست.");
    if (const QString refusal = SharedVoiceListening::Refusal(*m_room, publicOnly); !refusal.isEmpty())
        return Toast::Show(refusal);
    EndSession();
    m_place.reset();
    m_listening.emplace(*m_room, publicOnly);
}

void SharedVoiceClientController::HandleListenToRoom2Reply(RoomConnection& room, const QStringList& fields) {
    if (m_room == &room && m_listening)
        FollowListening(m_listening->Receive(fields));
    else
        RoomListening::instance->HandleListenToRoom2Reply(room, fields);
}

void SharedVoiceClientController::FollowListening(const SharedVoiceListening::Change& change) {
    using Turn = SharedVoiceListening::Turn;
    if (change.turn == Turn::Allowed && m_waitingSession)
        return Accept(*std::exchange(m_waitingSession, std::nullopt));
    if (change.turn == Turn::Allowed && !m_transport.Current())
        return AskForSession(true);
    if (change.turn == Turn::GivenUp)
        m_listening->TellEnd();
    if (change.turn == Turn::GivenUp || change.turn == Turn::Ended) {
        m_listening.reset();
        EndSession();
    }
    if (!change.notice.isEmpty())
        Toast::Show(change.notice);
}

void SharedVoiceClientController::StopListening() {
    if (m_listening)
        FollowListening({SharedVoiceListening::Turn::GivenUp, {}});
}

} // namespace Dravelin::ClientVoice
