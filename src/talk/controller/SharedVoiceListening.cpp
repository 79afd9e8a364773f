#include "talk/controller/SharedVoiceListening.h"

#include "net/NetworkManager.h"
#include "protocol/AccessType.h"
#include "table/cards/RoomPlayer.h"

namespace Dravelin::ClientVoice {
namespace {

constexpr qsizetype ReplyFields = 5;
constexpr int LastListener = 99'999;

bool IsEligible(const RoomConnection& room) {
    return NetworkManager::instance->roomConnection == &room && NetworkManager::instance->IsRoomLinkUp() &&
           !room.isJoinned && !Seats::IsViewer(room.MyViewerId) && RoomPlayer::AccessType() >= AccessType::GameManager;
}

bool IsForbidden(bool publicOnly) {
    return !NetworkManager::instance->neighbours.management->CanListen(publicOnly).value_or(true);
}

/// Digits alone; none for an id that no listener has.
std::optional<int> ReadListener(const QString& text) {
    const bool isNumber = std::ranges::all_of(text, [](QChar each) { return each >= u'0' && each <= u'9'; });
    const int id = isNumber ? text.toInt() : 0;
    return id >= Seats::FirstViewer && id <= LastListener ? std::optional(id) : std::nullopt;
}

} // namespace

QString SharedVoiceListening::Refusal(const RoomConnection& room, bool publicOnly) {
    if (!IsEligible(room))
        return "شنود فقط برای مدیر مجازِ بدون عضویت در اتاق فعال می‌شود.";
    if (IsForbidden(publicOnly))
        return "شنود در وضعیت فعلی مجاز نیست.";
    return {};
}

SharedVoiceListening::SharedVoiceListening(RoomConnection& room, bool publicOnly)
    : m_room(&room), m_publicOnly(publicOnly), m_lastReply(Time::Real()) {
    Ask();
}

void SharedVoiceListening::Ask() {
    m_lastRequest = Time::Real();
    const QString request = Message::CreateMessageListenToRoom2(true, m_request);
    m_room->SendAsyncFrame(m_publicOnly ? request + "^public" : request);
}

void SharedVoiceListening::TellEnd() {
    if (m_room)
        m_room->SendAsyncFrame(Message::CreateMessageListenToRoom2(false, m_request));
}

SharedVoiceListening::Change SharedVoiceListening::Receive(const QStringList& reply) {
    if (reply.size() != ReplyFields || reply[0] != m_request)
        return {};
    if (reply[1].toInt() != 1)
        return {Turn::Ended, "مجوز شنود صادر نشد یا پایان یافت."};
    const std::optional<int> seat = ReadListener(reply[2]);
    if (!seat)
        return {Turn::GivenUp, "پاسخ مجوز شنود نامعتبر است."};
    if (m_seat && m_seat != seat)
        return {Turn::GivenUp, "نشست شنود تغییر کرد؛ دوباره آن را فعال کنید."};
    m_seat = seat;
    m_lastReply = Time::Real();
    return {Turn::Allowed, {}};
}

SharedVoiceListening::Change SharedVoiceListening::Tick() {
    if (!m_room || !IsEligible(*m_room) || IsForbidden(m_publicOnly))
        return {Turn::GivenUp, {}};
    if (IsReplyOverdue())
        return {Turn::GivenUp, "مجوز شنود تمدید نشد."};
    if (Time::Real() - m_lastRequest >= SecondsBetweenRequests)
        Ask();
    return {};
}

bool SharedVoiceListening::IsReplyOverdue() const {
    return Time::Real() - m_lastReply > (m_seat ? LongestWaitForReply : LongestWaitForFirstReply);
}

} // namespace Dravelin::ClientVoice
