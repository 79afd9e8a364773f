#include "talk/room/ZVoip.h"

#include "engine/platform/Platform.h"
#include "engine/sound/AndroidNativeSound.h"
#include "net/NetworkManager.h"
#include "settings/GameState.h"
#include "shell/audio/MusicPlayer.h"
#include "table/cards/LobbyItem.h"
#include "talk/controller/SharedVoiceClientController.h"
#include "talk/older/OlderVoice.h"
#include "ui/Toast.h"

namespace Dravelin {

QML_COMPONENT(ZVoip)

using Controller = ClientVoice::SharedVoiceClientController;

void ZVoip::OnCreated() {
    const NetworkManager& network = *NetworkManager::instance;
    connect(network.roomEvents, &RoomEvents::roomChosen, this,
            [this] { UseServer(NetworkManager::instance->serverModel); });
    connect(network.roomEvents, &RoomEvents::left, this, [this] { m_unheard.clear(); });
    connect(network.gameEvents, &GameEvents::gameStarted, this, &ZVoip::Deactive);
}

void ZVoip::OnFrame() {
    Publish(isSpeckerOn, AndroidNativeSound::instance->GetSpeakerMode());
    Publish(isOpening, Controller::IsMicrophoneWanted() && !Activated);
    const Controller& newer = *Controller::active;
    const bool isDown = newer.IsDown() || OlderVoice::instance->IsDown();
    const bool fits = newer.Mode() != ClientVoice::ClientVoiceMode::Failed;
    Publish(trouble, !isDown ? "" : fits ? "صدای اتاق قطع است؛ بلندگو را بزنید تا وصل شود" : Controller::Incompatible);
}

void ZVoip::OnPaused(bool paused) {
    GameFocus = !paused;
    if (paused)
        Deactive();
}

void ZVoip::UseServer(const ServerModel& server) {
    // A game can be watched before any server was chosen.
    if (server.VoipFrameCount == 0 && server.VoipBitrate == 0)
        return;
    OpusFrameCountSend = server.VoipFrameCount;
    OpusBitrate = server.VoipBitrate;
    GainProcess = server.VoipGainProcess;
    AutoGain = server.VoipAutoGain;
    JitterBufferPrecent = server.VoipBuferprecent;
    audioClipLength = server.VoipBuferLength;
}

void ZVoip::DoService() {
    if (Controller::TryToggleMicrophone())
        return;
    if (Activated)
        Deactive();
    else
        TryActivate();
}

bool ZVoip::TryActivate() {
    OlderVoice::instance->OpenMicrophone();
    return Activated;
}

void ZVoip::Deactive() {
    if (!Controller::TryStopMicrophone())
        OlderVoice::instance->CloseMicrophone();
}

void ZVoip::ChangeSpeaker() {
    if (!Controller::TryToggleSpeakerRoute() && !OlderVoice::instance->ConnectAgain())
        AndroidNativeSound::instance->SetSpeakerMode(!isSpeckerOn);
}

void ZVoip::SetActivated(bool isOpen) {
    if (std::exchange(Activated, isOpen) != isOpen)
        Log::Info("Voice", isOpen ? "The microphone is open." : "The microphone is closed.");
    ShowLevel(0);
    const bool pausesMusic = isOpen && NetworkManager::instance->phase == Phase::Game;
    if (std::exchange(m_hasPausedMusic, pausesMusic) != pausesMusic)
        MusicPlayer::instance->SetState(pausesMusic ? MusicPlayer::PauseForVoice : MusicPlayer::ResumeAfterVoice);
    NetworkManager::instance->SendMicState(isOpen);
}

void ZVoip::RefuseMicrophone(const QString& reason) {
    Log::Warning("Voice", reason);
    Toast::Show(reason);
}

bool ZVoip::IsHeard(int seat) {
    const LobbyItem* card = CardOf(seat);
    return (card && card->IsActive()) ||
           (Seats::IsModerator(seat) && NetworkManager::instance->phase == Phase::Resault);
}

const char* ZVoip::SilenceReason() const {
    if (!GameFocus)
        return "paused";
    // Whoever streams as a moderator or from the audience must not give the night's talk away.
    const NetworkManager& network = *NetworkManager::instance;
    const RoomConnection* room = network.roomConnection;
    const bool isKeptOut = isNight && GameState::instance->StreamMode && network.phase == Phase::Game && room &&
                           (room->MyIDInRoom >= Seats::FirstModerator || Seats::IsViewer(room->MyViewerId));
    return isKeptOut ? "the night" : "";
}

void ZVoip::AddvoipToPlayer(const QByteArray& voipFrames, int idInRoom) {
    OlderVoice::instance->AddvoipToPlayer(voipFrames, idInRoom);
}

void ZVoip::Hear(int seat, const QByteArray& datagram) {
    Platform::Current().audio->Wake();
    if (IsHeard(seat)) {
        if (m_unheard.erase(seat))
            Log::Info("Voice", QString("Seat %1 is heard now.").arg(seat));
        emit heard(seat, datagram);
    } else if (m_unheard.insert(seat).second) {
        Log::Info("Voice", QString("Seat %1 speaks, but has no card to be heard from.").arg(seat));
    }
}

void ZVoip::LogSilence(const QString& reason) {
    Log::Info("Voice", reason.isEmpty() ? "The table is let through." : "The table is silenced: " + reason);
}

} // namespace Dravelin
