#include "localserver/rooms/Room.h"

#include "localserver/rooms/Crowd.h"
#include "localserver/rooms/GameServers.h"
#include "protocol/AccessType.h"

#include <QRandomGenerator>

namespace Dravelin::Local {

Room::Room(GameServers& servers, int id, RoomPlan plan) : MessageServer(servers, 0), m_plan(std::move(plan)) {
    RoomDefenation& record = m_plan.record;
    record.id = id;
    record.IsPublic = m_plan.password.isEmpty();
    record.Adress = Address;
    record.TcpPort = Port();
    record.roomIdentity = QUuid::createUuid();
    if (const auto scenario = m_servers.scenarios.find(record.SenarioIndex);
        record.MaxUser == 0 && scenario != m_servers.scenarios.end())
        record.MaxUser = scenario->second.seats;
    if (record.displayName.isEmpty())
        record.displayName = record.name;
}

Room::~Room() = default;

RoomDefenation Room::Record() const {
    RoomDefenation record = m_plan.record;
    record.userCount = int(PlayerSeats().size());
    return record;
}

bool Room::IsListed() const {
    return m_plan.record.gameType == GameType::CustomRoom && CurrentPhase() != Phase::Resault;
}

bool Room::IsOwnedBy(const Account& account) const {
    return AccessType::IsStaff(account.profile.AccType) || account.profile.Username == m_plan.record.CreatorUsername;
}

bool Room::HasOwner() const {
    return m_servers.Accounts().ByUsername(m_plan.record.CreatorUsername);
}

Room::Member* Room::MemberAt(int seat) {
    return FindMember([&](const Member& member) { return member.user.IdInRoom == seat; });
}

Room::Member* Room::MemberNamed(const QString& username) {
    return FindMember([&](const Member& member) { return member.user.IsNamed(username); });
}

Room::Member* Room::MemberOf(const Peer& peer) {
    return FindMember([&](const Member& member) { return member.peer == &peer; });
}

Room::Member* Room::FindMember(const std::function<bool(const Member&)>& matches) {
    const auto found = std::ranges::find_if(m_members, matches);
    return found != m_members.end() ? &*found : nullptr;
}

int Room::IdOf(const Peer& peer) {
    const Member* member = MemberOf(peer);
    return member ? member->user.IdInRoom : m_viewers.value(&peer, Seats::None);
}

QList<int> Room::PlayerSeats() const {
    QList<int> seats;
    for (const Member& member : m_members) {
        if (Seats::IsPlayer(member.user.IdInRoom))
            seats.append(member.user.IdInRoom);
    }
    std::ranges::sort(seats);
    return seats;
}

QList<int> Room::AwaySeats() const {
    QList<int> seats;
    for (const Member& member : m_members) {
        if (member.IsAway())
            seats.append(member.user.IdInRoom);
    }
    return seats;
}

int Room::FreeSeat() const {
    const QList<int> taken = PlayerSeats();
    QList<int> free;
    for (int seat = 0; seat < m_plan.record.MaxUser; ++seat) {
        if (!taken.contains(seat))
            free.append(seat);
    }
    if (free.isEmpty())
        return Seats::None;
    return m_plan.randomSeats ? free[QRandomGenerator::global()->bounded(int(free.size()))] : free.first();
}

QString Room::MemberList() const {
    QList<RoomUser> users;
    for (const Member& member : m_members) {
        users.append(member.user);
        // At night it would tell who is awake.
        users.last().IsMicOpen &= !m_audience;
    }
    return ToWireJson(users);
}

QList<ClientProfile> Room::MemberProfiles() const {
    QList<ClientProfile> profiles;
    for (const Member& member : m_members) {
        const RoomUser& user = member.user;
        profiles.append(member.account ? ProfileOf(*member.account)
                                       : ClientProfile{.Username = user.Username,
                                                       .AvatarId = user.AvatarIndex,
                                                       .FrameId = user.AvatarFrameIndex,
                                                       .TombstoneId = user.TombstoneIndex});
        profiles.last().IdInRoom = user.IdInRoom;
    }
    return profiles;
}

int Room::SeatSimulated(RoomUser user) {
    if (user.IdInRoom == Seats::None)
        user.IdInRoom = FreeSeat();
    if (!Seats::IsSeat(user.IdInRoom) || MemberAt(user.IdInRoom) || MemberNamed(user.Username))
        return Seats::None;
    Add({.user = user});
    emit membersChanged();
    return user.IdInRoom;
}

int Room::SeatSimulated() {
    for (int number = m_plan.record.id * Seats::PlayerCount / 3;; ++number) {
        const RoomUser user = SimulatedMember(number);
        if (!MemberNamed(user.Username) && !m_banned.contains(user.Username))
            return SeatSimulated(user);
    }
}

void Room::InviteCrowd() {
    m_crowd = std::make_unique<Crowd>(*this);
}

void Room::OnSignedIn(Peer& peer) {
    peer.Send(Message::Create(MessageType::GetAllUsersInRoom, MemberList()));
    if (m_servers.isStrict)
        return;
    // The client's record of the room is as old as its room list.
    if (CurrentPhase() == Phase::lobby && m_changedScenario)
        peer.Send(Message::Create(MessageType::ChangeSenario, m_plan.record.SenarioIndex));
    for (const auto [lock, isOn] : m_switches.asKeyValueRange())
        peer.Send(Message::Create(lock, isOn));
}

QString Room::Refusal(const Account& account, int roomId, const QString& password) const {
    if (roomId != m_plan.record.id)
        return "این اتاق دیگر وجود ندارد!";
    if (CurrentPhase() == Phase::Resault)
        return "بازی به اتمام رسیده است!";
    if (m_banned.contains(account.profile.Username, Qt::CaseInsensitive))
        return "شما از این اتاق محروم شده‌اید!";
    if (password != m_plan.password)
        return "رمز اتاق اشتباه است!";
    return {};
}

void Room::Join(Peer& peer, const RoomMessage& request) {
    const LoginData& profile = peer.account->profile;
    QString refusal = Refusal(*peer.account, request.Integer(0), request.Text(1));
    if (refusal.isEmpty()) {
        if (Member* member = MemberNamed(profile.Username); member && member->account == peer.account)
            return Return(peer, *member);
        if (m_game)
            refusal = "بازی این اتاق شروع شده است!";
        else if (IsSet(MessageType::LockJoin) && !IsOwnedBy(*peer.account))
            refusal = "ورود به این اتاق قفل است!";
        else if (FreeSeatCount() <= 0)
            refusal = "ظرفیت اتاق تکمیل است!";
    }
    if (!refusal.isEmpty())
        return peer.Send(Message::Create(MessageType::joinToRoomFailed, refusal));

    // Who the member is comes from the account; only the appearance is the client's to say.
    const RoomUser claimed = ParseRecord<RoomUser>(request.Text(2)).value_or(RoomUser());
    RoomUser user{.IdInRoom = FreeSeat(),
                  .Username = profile.Username,
                  .DisplayName = profile.DisplayName,
                  .AccType = profile.AccType,
                  .AvatarIndex = claimed.AvatarIndex,
                  .AvatarFrameIndex = claimed.AvatarFrameIndex,
                  .TombstoneIndex = claimed.TombstoneIndex};
    emit m_servers.seating(*peer.account, user);
    StopWatching(peer);
    peer.Send(Message::Create(MessageType::joinToRoomAccepted, user.IdInRoom));
    Add({.user = user, .account = peer.account, .peer = &peer});
    peer.Send(Message::Create(MessageType::GetAllUsersInRoom, MemberList()));
    emit membersChanged();
}

void Room::Return(Peer& peer, Member& member) {
    // The same account on another device loses the seat to this one.
    if (member.peer && member.peer != &peer)
        member.peer->Send(Message::CreateMessageUnjoin(member.user.Username));
    member.peer = &peer;
    member.seatKept.Stop();
    StopWatching(peer);
    peer.Send(Message::Create(MessageType::joinToRoomAccepted, member.user.IdInRoom));
    peer.Send(Message::Create(MessageType::GetAllUsersInRoom, MemberList()));
    Broadcast(Message::Create(MessageType::UserAddedToRoom, ToWireJson(member.user)), &peer);
    if (std::exchange(member.missedStart, false))
        AnnounceStart(peer);
    if (CurrentPhase() == Phase::Game)
        m_game->OnReturned(member.user.IdInRoom);
    TellOwnRight(member);
    emit membersChanged();
}

void Room::Watch(Peer& peer, const RoomMessage& request) {
    // A running game is watched from the backend's list, which knows no password.
    QString refusal = Refusal(*peer.account, request.Integer(0), m_game ? m_plan.password : request.Text(1));
    if (refusal.isEmpty() && (MemberOf(peer) || peer.account->profile.AccType < m_plan.minViewerAccess))
        refusal = "تماشای این اتاق ممکن نیست!";
    if (!refusal.isEmpty())
        return peer.Send(Message::Create(MessageType::joinToRoomFailed, refusal));

    if (!m_viewers.contains(&peer))
        m_viewers[&peer] = m_nextViewerId++;
    peer.Send(Message::Create(MessageType::JoinAsViewerResault, m_viewers[&peer]));
    peer.Send(Message::Create(MessageType::GetAllUsersInRoom, MemberList()));
    AnnounceViewers();
    if (CurrentPhase() == Phase::Game)
        m_game->OnReturned(m_viewers[&peer]);
    emit membersChanged();
}

void Room::StopWatching(const Peer& peer) {
    if (m_viewers.remove(&peer))
        AnnounceViewers();
}

void Room::Leave(Peer& peer) {
    peer.Close();
    if (const Member* member = MemberOf(peer); member && !m_game)
        Unseat(member->user.Username);
}

void Room::OnClosed(Peer& peer) {
    StopWatching(peer);
    if (Member* member = MemberOf(peer)) {
        member->peer = nullptr;
        CloseMicrophone(member->user.IdInRoom);
        Broadcast(Message::Create(MessageType::userDisconectFromServer, member->user.Username));
        KeepSeat(*member);
    }
    emit membersChanged();
    CloseIfDeserted();
}

void Room::KeepSeat(Member& member) {
    member.seatKept.Start(KeptSeatSeconds, [this, username = member.user.Username] {
        if (!m_game)
            Unseat(username);
    });
}

void Room::CloseIfDeserted() {
    if (CurrentPhase() == Phase::Resault && Peers().isEmpty())
        m_servers.RemoveRoom(*this);
}

void Room::Add(Member member) {
    const QString arrival = Message::Create(MessageType::UserAddedToRoom, ToWireJson(member.user));
    m_members.push_back(std::move(member));
    for (Peer* peer : Peers())
        SendProfiles(*peer);
    Broadcast(arrival);
    m_servers.RoomsChanged();
}

void Room::Unseat(const QString& username) {
    if (const Member* member = MemberNamed(username))
        Erase(*member, Message::CreateMessageUnjoin(member->user.Username));
}

void Room::Remove(const QString& username) {
    const Member* member = MemberNamed(username);
    if (!member)
        return;
    if (CurrentPhase() == Phase::Game)
        m_game->OnRemoved(member->user.IdInRoom);
    const QPointer<Peer> peer = member->peer;
    Erase(*member,
          Message::Create(MessageType::SeverRemovedUserFromRoom, member->user.Username, member->user.IdInRoom));
    if (peer && !m_servers.isStrict)
        peer->Close();
}

void Room::Erase(const Member& member, const QString& farewell) {
    m_members.remove_if([&](const Member& other) { return &other == &member; });
    Broadcast(farewell);
    m_servers.RoomsChanged();
    emit membersChanged();
}

void Room::Move(Member& member, int seat) {
    const auto put = [this](Member& moved, int to) {
        moved.user.IdInRoom = to;
        SendTo(to, Message::Create(MessageType::YourNewIdInRoom, to));
    };
    Member* sitter = MemberAt(seat);
    const int from = std::exchange(member.user.IdInRoom, Seats::None);
    if (sitter && sitter != &member)
        put(*sitter, from);
    put(member, seat);

    for (Peer* peer : Peers())
        SendProfiles(*peer);
    Broadcast(Message::Create(MessageType::GetAllUsersInRoom, MemberList()));
    for (const int changed : {from, seat}) {
        if (const Member* moved = MemberAt(changed))
            TellOwnRight(*moved);
    }
    m_servers.RoomsChanged();
    emit membersChanged();
}

void Room::AnnounceViewers() {
    Broadcast(Message::Create(MessageType::ViewerCount, ViewerCount(), TotalViewerCount()));
}

void Room::SendTo(int id, const QString& message) {
    for (Peer* peer : Peers()) {
        if (id != Seats::None && IdOf(*peer) == id)
            peer->Send(message);
    }
}

} // namespace Dravelin::Local
