/*
 * Keeps a permission to listen alive by asking again every ten seconds under one request id.
 * Receive takes the listener seat from the first reply that allows it, and Tick gives up when a
 * condition fails or the replies stop. Neither calls TellEnd, so the caller has to act on a
 * GivenUp turn.
 */
#include "talk/controller/SharedVoiceListening.h"

#include "net/NetworkManager.h"
#include "net/RoomPlayer.h"
#include "protocol/messages/Fields.h"

namespace Dravelin::ClientVoice {
namespace {

constexpr qsizetype ReplyFields = 5;
constexpr int LastListener = 99'999;

} // namespace

// Tick checks this again, so joining the room or losing the access level also ends listening that
// had begun.
QString SharedVoiceListening::Refusal(const RoomConnection& room, bool publicOnly) {
    const NetworkManager& network = *NetworkManager::instance;
    if (network.roomConnection != &room || !network.IsRoomLinkUp() || room.isJoinned ||
        Seats::IsViewer(room.MyViewerId) || RoomPlayer::Access() < AccessType::GameManager)
        return "شنود فقط برای مدیر مجازِ بدون عضویت در اتاق فعال می‌شود.";
    if (!network.neighbours.management->CanListen(publicOnly).value_or(true))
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
    // A reply to another request changes nothing, and does not put off the timeout in Tick either.
    if (reply.size() != ReplyFields || reply[0] != m_request)
        return {};
    if (reply[1].toInt() != 1)
        return {Turn::Ended, "مجوز شنود صادر نشد یا پایان یافت."};
    const std::optional<int> seat = ParseInteger(reply[2]);
    if (!seat || *seat < Seats::FirstViewer || *seat > LastListener)
        return {Turn::GivenUp, "پاسخ مجوز شنود نامعتبر است."};
    if (m_seat && m_seat != seat)
        return {Turn::GivenUp, "نشست شنود تغییر کرد؛ دوباره آن را فعال کنید."};
    m_seat = seat;
    m_lastReply = Time::Real();
    return {Turn::Allowed, {}};
}

SharedVoiceListening::Change SharedVoiceListening::Tick() {
    if (!m_room || !Refusal(*m_room, m_publicOnly).isEmpty())
        return {Turn::GivenUp, {}};
    // Before a seat is known 8 seconds are allowed, less than the time to a second request.
    // Afterwards it is 25: allowed at second 0, it asks at 10 and 20, so two requests may go
    // unanswered.
    if (Time::Real() - m_lastReply > (m_seat ? LongestWaitForReply : LongestWaitForFirstReply))
        return {Turn::GivenUp, "مجوز شنود تمدید نشد."};
    if (Time::Real() - m_lastRequest >= SecondsBetweenRequests)
        Ask();
    return {};
}

} // namespace Dravelin::ClientVoice
