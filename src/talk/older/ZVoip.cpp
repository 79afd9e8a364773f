#include "talk/older/ZVoip.h"

#include "engine/sound/AndroidNativeSound.h"
#include "net/NetworkManager.h"
#include "settings/GameState.h"
#include "shell/audio/MusicPlayer.h"
#include "table/cards/LobbyItem.h"
#include "talk/controller/SharedVoiceClientController.h"
#include "talk/controls/MicrophoneRight.h"
#include "talk/older/ZVoipCapture.h"
#include "ui/Toast.h"
#include "voice/older/ZVoipConnection.h"

namespace Dravelin {

QML_COMPONENT(ZVoip)

using Controller = ClientVoice::SharedVoiceClientController;

namespace {
constexpr auto NoMicrophone =
    "میکروفن راه‌اندازی نشد؛ دستگاه ورودی را بررسی کنید.";
}

ZVoip::ZVoip() = default;
ZVoip::~ZVoip() = default;

void ZVoip::OnCreated() {
    const NetworkManager& network = *NetworkManager::instance;
    connect(network.roomEvents, &RoomEvents::RoomChosen, this,
            [this] { UseServer(NetworkManager::instance->serverModel); });
    connect(network.roomEvents, &RoomEvents::MicrophoneChanged, this, [this](int seat, bool isOpen) {
        if (!isOpen && seat == NetworkManager::instance->MyIdInRoom())
            CloseOlderMicrophone();
    });
    connect(network.roomEvents, &RoomEvents::Left, this, &ZVoip::FollowRoom);
    connect(network.gameEvents, &GameEvents::GameStarted, this, &ZVoip::CloseOlderMicrophone);
}

void ZVoip::OnDestroyed() {
    m_capture.reset();
    m_link.reset();
    m_voices.Clear();
}

void ZVoip::OnPaused(bool paused) {
    m_isPaused = paused;
    if (paused)
        CloseOlderMicrophone();
    FollowRoom();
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

void ZVoip::OnFrame() {
    Publish(isSpeckerOn, AndroidNativeSound::instance->GetSpeakerMode());
    FollowRoom();
    Record();
}

// The room's older voice.

std::optional<ZVoip::Place> ZVoip::FindPlace() const {
    const NetworkManager& network = *NetworkManager::instance;
    RoomConnection* room = network.roomConnection;
    if (!network.IsRoomLinkUp() || network.neighbours.voice->OwnsRoomAudio(*room))
        return std::nullopt;
    const int seat = room->isJoinned ? room->MyIDInRoom : room->MyViewerId;
    if (seat == Seats::None && !m_listensWithoutSeat)
        return std::nullopt;
    return Place{room, room->InteractionConnectionEpoch, seat};
}

void ZVoip::SetListening(bool listens) {
    m_listensWithoutSeat = listens;
    FollowRoom();
}

void ZVoip::FollowRoom() {
    const std::optional<Place> place = FindPlace();
    if (m_place != place) {
        m_place = place;
        Log::Info("Voice", place ? QString("Older voice: at seat %1").arg(place->seat) : "Older voice: ended");
        m_listensWithoutSeat = IsListening();
        m_link.reset();
        m_members.clear();
        if (place)
            OpenLink(*place);
    }
    if (m_capture && !MaySpeak())
        CloseOlderMicrophone();
    const bool isSilent = Controller::UsesSharedAudio();
    m_isDeaf = isSilent || m_isPaused || IsNightTalkKeptOut();
    if (isSilent)
        return m_voices.Clear();
    FollowMembers();
    m_voices.Follow(audioClipLength, [this](int seat) {
        if (m_link)
            m_link->ReCheckReciver(seat);
    });
}

void ZVoip::OpenLink(const Place& place) {
    const RoomDetails& room = place.room->roomDetail;
    const auto deliver = [this](int seat, QByteArrayView datagram) { AddvoipToPlayer(datagram.toByteArray(), seat); };
    const QHostAddress address(room.IP);
    if (address.isNull())
        return Log::Warning("Voice", "The room server has no address for the older voice.");
    try {
        m_link =
            std::make_unique<ZVoipConnection>(address, room.UdpReciverPort, room.UdpSenderPort, place.seat, deliver);
    } catch (const std::system_error&) {
        Log::CurrentError("ZVoip");
    }
}

/// A member who is new on a seat is asked for again; the others are heard without a gap.
void ZVoip::FollowMembers() {
    if (!m_link)
        return;
    std::map<int, QString> members;
    for (const QList<RoomUser>* list : {&NetworkManager::instance->users, &NetworkManager::instance->gods})
        for (const RoomUser& member : *list)
            members[member.IdInRoom] = member.Username;
    if (members == m_members)
        return;
    for (const auto& [seat, username] : m_members)
        if (!members.contains(seat))
            m_link->RemoveReciver(seat);
    for (const auto& [seat, username] : members)
        if (const auto known = m_members.find(seat); known == m_members.end() || known->second != username)
            m_link->AddReciver(seat);
    m_members = std::move(members);
}

bool ZVoip::IsDown() const {
    return m_place && (!m_link || m_link->IsSilent());
}

bool ZVoip::IsHeard(int seat) {
    const LobbyItem* card = CardOf(seat);
    return (card && card->IsActive()) ||
           (Seats::IsModerator(seat) && NetworkManager::instance->phase == Phase::Resault);
}

bool ZVoip::IsNightTalkKeptOut() const {
    const NetworkManager& network = *NetworkManager::instance;
    return isNight && GameState::instance->StreamMode && network.phase == Phase::Game &&
           network.MyIdInRoom() >= Seats::FirstModerator;
}

void ZVoip::AddvoipToPlayer(const QByteArray& voipFrames, int idInRoom) {
    const std::shared_ptr<SeatVoicePlayback> voice = AudibleVoice(idInRoom);
    if (!voice)
        return;
    voice->RecivedVoip(voipFrames);
    MainThread::Post([self = QPointer(this), voipFrames, idInRoom] {
        if (self)
            emit self->Heard(idInRoom, voipFrames);
    });
}

bool ZVoip::ProcessAdminVoip(const QByteArray& voipFrames, int idInRoom, const AdminRoomListener& owner) {
    const std::shared_ptr<SeatVoicePlayback> voice = AudibleVoice(idInRoom);
    if (!voice)
        return false;
    emit Heard(idInRoom, voipFrames);
    return voice->ProcessAdminVoip(voipFrames, owner);
}

// The player's own microphone and speakers.

void ZVoip::DoService() {
    if (Controller::TryToggleMicrophone())
        return;
    if (Activated) {
        Deactive();
        NetworkManager::instance->SendMicState(false);
    } else if (!SharedVoiceLegacyHooks::LegacyReady()) {
        Toast::Show("میکروفن قبلی در حال بسته‌شدن است؛ دوباره تلاش کنید.");
    } else if (!MaySpeak()) {
        Toast::Show("تنظیمات اتصال صوت هنوز آماده نیست.");
    } else if (TryActivate()) {
        NetworkManager::instance->SendMicState(true);
    }
}

bool ZVoip::MaySpeak() const {
    const NetworkManager& network = *NetworkManager::instance;
    return m_link && m_place == FindPlace() && network.isJoined() && MicrophoneRight::instance->isFree;
}

bool ZVoip::TryActivate() {
    if (!AndroidNativeSound::instance || !AndroidNativeSound::instance->isInited()) {
        Toast::Show(NoMicrophone);
        return false;
    }
    try {
        m_capture = std::make_unique<ZVoipCapture>(*this);
    } catch (const std::exception&) {
        Log::CurrentError("ZVoip");
        Toast::Show("تنظیمات صوت این سرور قابل استفاده نیست.");
        return false;
    }
    Activated = true;
    if (MusicPlayer::instance && NetworkManager::instance->phase == Phase::Game) {
        MusicPlayer::instance->SetState(MusicPlayer::PauseForVoice);
        m_hasPausedMusic = true;
    }
    return true;
}

void ZVoip::Deactive() {
    if (!Controller::TryStopMicrophone())
        EndRecording();
}

void ZVoip::EndRecording() {
    Activated = false;
    m_capture.reset();
    ShowLevel(0);
    if (std::exchange(m_hasPausedMusic, false) && MusicPlayer::instance)
        MusicPlayer::instance->SetState(MusicPlayer::ResumeAfterVoice);
}

void ZVoip::CloseOlderMicrophone() {
    if (!m_capture)
        return;
    EndRecording();
    NetworkManager::instance->SendMicState(false);
}

void ZVoip::Record() {
    if (!m_capture)
        return;
    bool isThere = false;
    const auto read = [&] {
        isThere = m_capture->Read([this](const QByteArray& datagram) { m_link->SendVoice(datagram); });
    };
    if (!Controller::TrySpeak(read))
        return;
    if (isThere)
        return ShowLevel(m_capture->Level());
    const bool hadBegun = m_capture->HasBegun();
    CloseOlderMicrophone();
    Toast::Show(hadBegun ? "دریافت صدای میکروفن متوقف شد؛ دوباره آن را فعال کنید." : NoMicrophone);
}

void ZVoip::ChangeSpeaker() {
    if (Controller::TryToggleSpeakerRoute())
        return;
    if (IsDown()) {
        m_place.reset();
        return FollowRoom();
    }
    AndroidNativeSound::instance->SetSpeakerMode(!isSpeckerOn);
}

} // namespace Dravelin
