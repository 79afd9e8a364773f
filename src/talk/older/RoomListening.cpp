#include "talk/older/RoomListening.h"

#include "net/NetworkManager.h"
#include "net/RoomPlayer.h"
#include "talk/controller/SharedVoiceClientController.h"
#include "talk/older/OlderVoice.h"
#include "ui/Toast.h"

namespace Dravelin {

QML_COMPONENT(RoomListening)

using ClientVoice::SharedVoiceListening;

void RoomListening::ListenToRoom() {
    if (OlderVoice::instance->IsListening()) {
        OlderVoice::instance->SetListening(false);
        return Toast::Show("شنود متوقف شد.");
    }
    NetworkManager& network = *NetworkManager::instance;
    const bool isOlder = network.IsRoomLinkUp() && !network.neighbours.voice->OwnsRoomAudio(*network.roomConnection);
    if (!isOlder || m_listener || network.neighbours.management->CanListen(true))
        return StartManagedRoomListen(true);
    if (const QString refusal = SharedVoiceListening::Refusal(*network.roomConnection, true); !refusal.isEmpty())
        return Toast::Show(refusal);
    OlderVoice::instance->SetListening(true);
    Toast::Show("شنود اتاق فعال شد.");
}

void RoomListening::StartManagedRoomListen(bool publicOnly) {
    const NetworkManager& network = *NetworkManager::instance;
    RoomConnection* room = network.roomConnection;
    if (room && ClientVoice::SharedVoiceClientController::TryStartManagedListen(*room, publicOnly))
        return;
    if (m_listener)
        return m_listener->Stop();
    if (!network.neighbours.management->CanListen(publicOnly).value_or(true))
        return Toast::Show("شنود در وضعیت فعلی مجاز نیست.");
    if (RoomPlayer::Access() < AccessType::GameManager)
        return Toast::Show("قابلیت جدید فقط برای مدیران است.");
    if (!network.IsRoomLinkUp())
        return Toast::Show("ابتدا به اتاق متصل شوید.");
    if (room->isJoinned || Seats::IsViewer(room->MyViewerId) || OlderVoice::instance->IsConnected())
        return Toast::Show("برای قابلیت جدید، بدون صندلی و با قابلیت قدیمی خاموش در اتاق باشید.");

    m_room = room;
    m_publicOnly = publicOnly;
    m_listener = std::make_unique<AdminRoomListener>(
        QHostAddress(room->roomDetail.IP), room->roomDetail.UdpSenderPort,
        AdminRoomListener::Callbacks{
            .sendControl =
                [this](const QString& message) {
                    if (m_room)
                        m_room->SendAsyncFrame(m_publicOnly ? message + "^public" : message);
                },
            .playFrame =
                [](const AdminRoomListener& listener, int speaker, const QByteArray& datagram) {
                    return OlderVoice::instance->ProcessAdminVoip(datagram, speaker, listener);
                },
            .showNotice = [](const QString& notice) { Toast::Show(notice); },
            .stopPlayback =
                [](const AdminRoomListener& listener) { OlderVoice::instance->StopAdminPlayback(listener); }});
}

void RoomListening::HandleListenToRoom2Reply(RoomConnection& origin, const QStringList& fields) {
    if (m_listener && m_room == &origin)
        m_listener->HandleReply(fields);
}

bool RoomListening::IsEligible() const {
    return m_room && SharedVoiceListening::Refusal(*m_room, m_publicOnly).isEmpty() &&
           !OlderVoice::instance->IsConnected();
}

void RoomListening::OnFrame() {
    if (m_listener)
        m_listener->Tick(IsEligible());
    if (m_listener && m_listener->IsClosed())
        m_listener.reset();
    Publish(isListening, m_listener || OlderVoice::instance->IsListening() ||
                             ClientVoice::SharedVoiceClientController::active->AdminRequested());
}

} // namespace Dravelin
