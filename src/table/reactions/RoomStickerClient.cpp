#include "table/reactions/RoomStickerClient.h"

#include "net/NetworkManager.h"
#include "net/Notices.h"
#include "protocol/rooms/RoomReaction.h"
#include "table/cards/GameItem.h"
#include "table/cards/SeatCards.h"
#include "ui/Toast.h"

namespace Dravelin {

QML_COMPONENT(RoomStickerClient)

namespace {

constexpr qsizetype MostSeenEvents = 256;
constexpr double NoticeSeconds = 3;

void Notice(const QString& text) {
    Toast::Show(text, NoticeSeconds);
}

QString Error(const QString& code) {
    static const QHash<QString, QString> refusals{
        {"NotOwned", "این پک استیکر برای حساب شما خریداری نشده است."},
        {"RateLimited", "کمی صبر کنید و دوباره استیکر بفرستید."},
        {"NotAllowed", "در این وضعیت امکان ارسال استیکر ندارید."},
    };
    return refusals.value(code, "ارسال استیکر انجام نشد؛ دوباره تلاش کنید.");
}

} // namespace

void RoomStickerClient::OnCreated() {
    NetworkManager::instance->neighbours.stickers = std::shared_ptr<StickerNeighbour>(std::shared_ptr<void>(), this);
}

void RoomStickerClient::OnDestroyed() {
    if (NetworkManager::instance)
        NetworkManager::instance->neighbours.stickers = std::make_shared<StickerNeighbour>();
}

void RoomStickerClient::OnFrame() {
    const QPointer<RoomConnection>& room = NetworkManager::instance->roomConnection;
    if (!IsBoundTo(room) || (m_account && !m_account->IsCurrent()))
        Rebind();
    if (room && room->isAuthenticated && !room->roomDetail.roomIdentity.isNull() && m_capability.isNull())
        AskWhetherSupported();
}

bool RoomStickerClient::IsBoundTo(const RoomConnection* room) const {
    return m_room == room && m_epoch == (room ? room->InteractionConnectionEpoch.load() : 0);
}

void RoomStickerClient::Rebind() {
    for (const auto& [seat, card] : SeatCards::lobbyItems) {
        if (auto* gameCard = qobject_cast<GameItem*>(card))
            gameCard->ClearRoomStickers();
    }
    m_room = NetworkManager::instance->roomConnection;
    m_epoch = m_room ? m_room->InteractionConnectionEpoch.load() : 0;
    m_account.reset();
    m_capability = {};
    m_isSupported = false;
    m_seenEvents.clear();
    EndSending();
}

void RoomStickerClient::AskWhetherSupported() {
    m_account = ResultsContext::ReadCurrent();
    if (!m_account)
        return;
    m_capability = QUuid::createUuid();
    Say({.RequestId = m_capability, .Operation = "capabilities"});
}

void RoomStickerClient::Say(const RoomReactionPacket& packet) {
    RoomReactionPacket addressed = packet;
    addressed.RoomId = m_room->roomDetail.roomIdentity;
    m_room->SendAsyncFrame(Message::Create(MessageType::RoomReaction, RoomReactionWire::Encode(addressed)));
}

void RoomStickerClient::Send(QQuickItem* source, int pack, const QString& member) {
    if (IsSending())
        return;
    if (!NetworkManager::instance->IsRoomLinkUp())
        return Notice(Notices::ConnectionError);
    if (!m_isSupported || !IsBoundTo(NetworkManager::instance->roomConnection))
        return Notice("این سرور هنوز از ارسال استیکر پشتیبانی نمی‌کند.");
    if (!m_account->IsCurrent())
        return;

    m_pending = QUuid::createUuid();
    m_source = source;
    m_answerLimit.Start(AnswerSeconds, [this] {
        EndSending();
        Notice("ارسال استیکر تأیید نشد؛ دوباره تلاش کنید.");
    });
    Say({.RequestId = m_pending, .Operation = "send", .MemberKey = member, .PackId = pack});
}

void RoomStickerClient::EndSending() {
    m_pending = {};
    m_source = nullptr;
    m_answerLimit.Stop();
}

void RoomStickerClient::Receive(RoomConnection& source, qint64 sourceEpoch, const QString& encoded) {
    const bool isCurrent = NetworkManager::instance->roomConnection == &source && IsBoundTo(&source);
    if (!isCurrent || sourceEpoch != m_epoch || !m_account || !m_account->IsCurrent())
        return;
    RoomReactionPacket packet;
    try {
        packet = RoomReactionWire::Decode(encoded);
    } catch (const JsonError&) {
        return;
    }
    if (packet.RoomId != source.roomDetail.roomIdentity)
        return;

    if (packet.Operation == "capabilities" && packet.RequestId == m_capability)
        m_isSupported = packet.Code == "Ok" && packet.Supported;
    else if (packet.Operation == "receipt" && packet.RequestId == m_pending)
        ReceiveReceipt(packet.Code.value_or(QString()));
    else if (packet.Operation == "event" && packet.Code == "Ok" && m_isSupported)
        ReceiveEvent(packet);
}

void RoomStickerClient::ReceiveReceipt(const QString& code) {
    if (code == "Pending")
        return;
    const QPointer<QQuickItem> source = m_source;
    EndSending();
    if (code == "Sent")
        hide(source);
    else
        Notice(Error(code));
}

void RoomStickerClient::ReceiveEvent(const RoomReactionPacket& event) {
    const bool isWhole = !event.EventId.isNull() && event.Seat >= 0 && event.Seat < Seats::FirstFurther &&
                         event.Sender && !event.Sender->isEmpty() && event.MemberKey;
    if (!isWhole || m_seenEvents.contains(event.EventId))
        return;
    m_seenEvents.append(event.EventId);
    if (m_seenEvents.size() > MostSeenEvents)
        m_seenEvents.removeFirst();

    auto* card = qobject_cast<GameItem*>(SeatCards::CardOf(event.Seat));
    if (card && card->IdInRoom == event.Seat && card->usr && card->usr->IsNamed(*event.Sender))
        card->ShowRoomSticker(event.PackId, *event.MemberKey);
}

} // namespace Dravelin
