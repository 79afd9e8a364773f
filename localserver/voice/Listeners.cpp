#include "localserver/voice/Listeners.h"

#include "localserver/accounts/Account.h"
#include "protocol/AccessType.h"

namespace Dravelin::Local {
namespace {

constexpr int FirstId = 10'000;
constexpr int IdCount = 90'000;
/// The client renews what it was granted every 10 seconds.
constexpr double GrantSeconds = 25;

enum Result { Granted = 1, Stopped = 0, NotPermitted = -1, HasAPlace = -2 };

bool IsAdministrator(const Peer& peer) {
    return peer.account && peer.account->profile.AccType >= AccessType::GameManager;
}

} // namespace

Listeners::Listeners(Room& room) : m_room(room) {
    room.Answer(MessageType::ListenToRoom2, [this](Peer& peer, const RoomMessage& request) {
        Answer(peer, request);
        return true;
    });
    QObject::connect(&room, &Room::membersChanged, [this] { EndStale(); });
}

Room::Ear Listeners::EarOf(const Peer& peer) const {
    if (const int id = m_room.IdOf(peer); id != Seats::None)
        return {id};
    const auto grant = m_grants.find(&peer);
    return grant == m_grants.end() ? Room::Ear() : grant->second.ear;
}

bool Listeners::Has(const Room::Ear& ear) const {
    return std::ranges::any_of(m_room.Peers(), [&](const Peer* peer) { return EarOf(*peer) == ear; });
}

std::optional<Room::Ear> Listeners::Find(int id, QByteArrayView token) const {
    for (const auto& [peer, grant] : m_grants) {
        if (grant.ear.id == id && grant.token.toLatin1() == token)
            return grant.ear;
    }
    return std::nullopt;
}

bool Listeners::HasVisitingAdministrator() const {
    return std::ranges::any_of(m_room.Peers(), [this](const Peer* peer) {
        return IsAdministrator(*peer) && m_room.IdOf(*peer) == Seats::None;
    });
}

void Listeners::Answer(Peer& peer, const RoomMessage& request) {
    const QString requestId = request.Text(0);
    const bool mayListen = IsAdministrator(peer) && m_room.IdOf(peer) == Seats::None;
    if (!request.Flag(1) || !mayListen) {
        m_grants.erase(&peer);
        const Result result = !request.Flag(1) ? Stopped : IsAdministrator(peer) ? HasAPlace : NotPermitted;
        return peer.Send(Message::Create(MessageType::ListenToRoom2Result, requestId, int(result), "", "", ""));
    }
    QStringList speakers;
    for (int seat = 0; seat < Seats::FirstFurther; ++seat)
        speakers += QString::number(seat);
    const Grant& grant = Renew(peer, requestId, request.Text(2) != "public");
    peer.Send(Message::Create(MessageType::ListenToRoom2Result, requestId, int(Granted), grant.ear.id, grant.token,
                              speakers.join(',')));
}

const Listeners::Grant& Listeners::Renew(const Peer& peer, const QString& requestId, bool hearsAll) {
    Grant& grant = m_grants[&peer];
    if (grant.requestId != requestId || grant.ear.hearsAll != hearsAll) {
        grant.requestId = requestId;
        grant.token = RandomSecret() + RandomSecret();
        grant.ear = {FirstId + m_grantCount++ % IdCount, hearsAll};
    }
    grant.expiry.Start(GrantSeconds, [this, &peer] { m_grants.erase(&peer); });
    return grant;
}

void Listeners::EndStale() {
    std::erase_if(m_grants, [this](const auto& entry) {
        return !m_room.Peers().contains(entry.first) || m_room.IdOf(*entry.first) != Seats::None;
    });
}

} // namespace Dravelin::Local
