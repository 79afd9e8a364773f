#include "net/NetworkManager.h"
#include "ui/text/TextChunks.h"

namespace Dravelin {
namespace {

bool IsSeated(const RoomUser& member) {
    return Seats::IsSeat(member.IdInRoom) && !member.Username.isEmpty();
}

/// With its markup. Emoji without end would take seconds to lay out, on each page that shows the name.
constexpr qsizetype LongestName = 300;

void ShortenNames(RoomUser& member) {
    for (QString* name : {&member.DisplayName, &member.GroupName})
        *name = Shortened(*name, LongestName);
}

} // namespace

bool RoomConnection::HandleMembers(const RoomMessage& message) {
    RoomEvents& events = *m_network.roomEvents;
    switch (message.type) {
        using enum MessageType;
    case GetAllUsersInRoom: return ReceiveMemberList(message.Text(0));
    case UserAddedToRoom: return ReceiveMember(message.Text(0));
    case SeverRemovedUserFromRoom:
        if (IsOwnName(message.fields[0]))
            Expel("شما را از اتاق بیرون کردند.");
        else
            RemoveMember(message.Text(0));
        return true;
    case Unjoin:
        RemoveMember(message.Text(0));
        if (IsOwnName(message.fields[0]) && IsCurrent())
            TakeSeat(Seats::None);
        return true;
    case userDisconectFromServer:
        if (const User* member = m_network.MemberNamed(message.Text(0)))
            emit events.memberLinkChanged(member->IdInRoom, true);
        return true;
    // The move itself comes as the member list that follows.
    case SetAsGod:
    case RemoveFromGod: return true;
    case SetGodResualt:
        emit m_network.told(message.Integer(0) == 1 ? "گرداننده تعیین شد." : "تعیین گرداننده ممکن نشد!");
        return true;
    case PeersConnected: {
        auto peers = ParseRecord<QList<User>>(message.Text(0));
        if (!peers)
            return false;
        std::ranges::for_each(*peers, ShortenNames);
        emit events.peersListed(*peers);
        return true;
    }
    case UserBannedList: {
        const auto usernames = ParseRecord<QStringList>(message.Text(0));
        if (usernames)
            emit events.banListReceived(*usernames);
        return usernames.has_value();
    }
    default: return false;
    }
}

bool RoomConnection::ReceiveMemberList(const QString& json) {
    auto members = ParseRecord<QList<User>>(json);
    if (!members)
        return false;
    m_network.users.clear();
    m_network.gods.clear();
    for (User& member : *members | std::views::filter(IsSeated)) {
        ShortenNames(member);
        member.ClientProfile = ClientProfiles.Find(member);
        member.IsMicOpen &= m_network.neighbours.scenarios->MayDisplaySpeaker(member.IdInRoom);
        m_network.PutMember(member);
    }

    if (const User* self = m_network.MemberNamed(m_username); self && isJoinned && self->IdInRoom != MyIDInRoom)
        TakeSeat(self->IdInRoom);
    if (IsCurrent())
        emit m_network.roomEvents->membersListed();
    ResumeGameIfDue();
    return true;
}

bool RoomConnection::ReceiveMember(const QString& json) {
    std::optional<User> member = ParseRecord<User>(json);
    if (!member || !IsSeated(*member))
        return false;
    ShortenNames(*member);
    member->ClientProfile = ClientProfiles.Find(*member);

    const User* sitter = m_network.MemberAt(member->IdInRoom);
    if (sitter && sitter->IsNamed(member->Username)) {
        m_network.PutMember(*member);
        emit m_network.roomEvents->memberLinkChanged(member->IdInRoom, false);
        return true;
    }
    if (sitter)
        RemoveMember(QString(sitter->Username));
    RemoveMember(member->Username);
    if (!IsCurrent())
        return true;
    m_network.PutMember(*member);
    emit m_network.roomEvents->memberAdded(*member);
    return true;
}

void RoomConnection::RemoveMember(const QString& username) {
    const std::optional<User> member = m_network.TakeMember(username);
    if (!member)
        return;
    m_network.voipGroup.remove(member->IdInRoom);
    m_network.chatBlocked.remove(member->IdInRoom);
    emit m_network.roomEvents->memberRemoved(*member);
}

void RoomConnection::OnProfilesChanged() {
    for (User& member : m_network.Members())
        member.ClientProfile = ClientProfiles.Find(member);
    emit m_network.roomEvents->profilesChanged();
}

} // namespace Dravelin
