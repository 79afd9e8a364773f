#include "talk/older/OlderVoice.h"

#include "core/Rest.h"
#include "engine/sound/AndroidNativeSound.h"
#include "net/NetworkManager.h"
#include "talk/controller/SharedVoiceClientController.h"
#include "talk/older/ZVoipCapture.h"
#include "talk/room/MicrophoneRight.h"
#include "talk/room/ZVoip.h"
#include "voice/older/ZVoipConnection.h"

namespace Dravelin {

QML_COMPONENT(OlderVoice)

using Controller = ClientVoice::SharedVoiceClientController;

namespace {
constexpr auto NoMicrophone =
    "میکروفن راه‌اندازی نشد؛ دستگاه ورودی را بررسی کنید.";
}

OlderVoice::OlderVoice() = default;
OlderVoice::~OlderVoice() = default;

void OlderVoice::OnDestroyed() {
    m_capture.reset();
    m_link.reset();
    m_voices.Clear();
}

void OlderVoice::OnFrame() {
    FollowRoom();
    Record();
}

// The room's older voice.

std::optional<OlderVoice::Place> OlderVoice::FindPlace() const {
    const NetworkManager& network = *NetworkManager::instance;
    RoomConnection* room = network.roomConnection;
    if (!network.IsRoomLinkUp() || network.neighbours.voice->OwnsRoomAudio(*room))
        return std::nullopt;
    const int seat = room->isJoinned ? room->MyIDInRoom : room->MyViewerId;
    if (seat == Seats::None && !m_listensWithoutSeat)
        return std::nullopt;
    return Place{room, room->InteractionConnectionEpoch, seat};
}

void OlderVoice::SetListening(bool listens) {
    m_listensWithoutSeat = listens;
    FollowRoom();
}

void OlderVoice::FollowRoom() {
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
        CloseMicrophone();
    const bool isSilent = Controller::UsesSharedAudio();
    m_isDeaf = isSilent || *ZVoip::instance->SilenceReason();
    if (isSilent)
        return m_voices.Clear();
    FollowMembers();
    FollowSilence();
    m_voices.Follow([this](int seat) {
        if (m_link)
            m_link->ReCheckReciver(seat);
    });
}

void OlderVoice::OpenLink(const Place& place) {
    const RoomDetails& room = place.room->roomDetail;
    const auto deliver = [this](int seat, QByteArrayView datagram) { AddvoipToPlayer(datagram.toByteArray(), seat); };
    const QHostAddress address(room.IP);
    if (address.isNull())
        return Log::Warning("Voice", "The room server has no address for the older voice.");
    try {
        m_link =
            std::make_unique<ZVoipConnection>(address, room.UdpReciverPort, room.UdpSenderPort, place.seat, deliver);
    } catch (const std::system_error&) {
        Log::CurrentError("Voice");
    }
}

/// A member who is new on a seat is asked for again; the others are heard without a gap.
void OlderVoice::FollowMembers() {
    if (!m_link)
        return;
    std::map<int, QString> members;
    for (const RoomUser& member : NetworkManager::instance->Members())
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

void OlderVoice::FollowSilence() {
    const QString reason = IsDown() ? "no answer from the relay" : ZVoip::instance->SilenceReason();
    if (m_place && std::exchange(m_silence, reason) != reason)
        ZVoip::LogSilence(reason);
}

bool OlderVoice::IsDown() const {
    return m_place && (!m_link || m_link->IsSilent());
}

bool OlderVoice::ConnectAgain() {
    if (!IsDown())
        return false;
    m_place.reset();
    FollowRoom();
    return true;
}

void OlderVoice::AddvoipToPlayer(const QByteArray& voipFrames, int idInRoom) {
    if (m_isDeaf)
        return;
    if (const auto voice = m_voices.Of(idInRoom))
        voice->RecivedVoip(voipFrames);
    MainThread::Post([voipFrames, idInRoom] {
        if (ZVoip::instance)
            ZVoip::instance->Hear(idInRoom, voipFrames);
    });
}

bool OlderVoice::ProcessAdminVoip(const QByteArray& voipFrames, int idInRoom, const AdminRoomListener& owner) {
    if (m_isDeaf)
        return false;
    ZVoip::instance->Hear(idInRoom, voipFrames);
    const auto voice = m_voices.Of(idInRoom);
    return voice && voice->ProcessAdminVoip(voipFrames, owner);
}

// The own microphone.

bool OlderVoice::MaySpeak() const {
    return m_link && m_place == FindPlace() && NetworkManager::instance->isJoined() &&
           MicrophoneRight::instance->isFree;
}

void OlderVoice::OpenMicrophone() {
    if (!SharedVoiceLegacyHooks::LegacyReady())
        return ZVoip::RefuseMicrophone(
            "میکروفن قبلی در حال بسته‌شدن است؛ دوباره تلاش کنید.");
    if (!MaySpeak())
        return ZVoip::RefuseMicrophone("تنظیمات اتصال صوت هنوز آماده نیست.");
    if (!AndroidNativeSound::instance->isInited())
        return ZVoip::RefuseMicrophone(NoMicrophone);
    try {
        m_capture = std::make_unique<ZVoipCapture>(*ZVoip::instance);
    } catch (const std::exception&) {
        Log::CurrentError("Voice");
        return ZVoip::RefuseMicrophone(
            "میکروفن روی این سرور کار نمی‌کند؛ سرور دیگری را انتخاب کنید.");
    }
    ZVoip::instance->SetActivated(true);
}

void OlderVoice::CloseMicrophone() {
    if (std::exchange(m_capture, nullptr))
        ZVoip::instance->SetActivated(false);
}

void OlderVoice::Record() {
    if (!m_capture)
        return;
    Rest::PutOff();
    bool isThere = false;
    const auto read = [&] {
        isThere = m_capture->Read([this](const QByteArray& datagram) { m_link->SendVoice(datagram); });
    };
    if (!Controller::TrySpeak(read))
        return;
    if (isThere)
        return ZVoip::instance->ShowLevel(m_capture->Level());
    const bool hadBegun = m_capture->HasBegun();
    CloseMicrophone();
    ZVoip::RefuseMicrophone(hadBegun ? "دریافت صدای میکروفن متوقف شد؛ دوباره آن را فعال کنید." : NoMicrophone);
}

} // namespace Dravelin
