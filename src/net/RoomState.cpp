#include "net/RoomState.h"

namespace Dravelin {

RoomUser* RoomState::MemberAt(int seat) {
    QList<RoomUser>& members = Seats::IsModerator(seat) ? gods : users;
    const auto found = std::ranges::find(members, seat, &RoomUser::IdInRoom);
    return found != members.end() ? &*found : nullptr;
}

RoomUser* RoomState::MemberNamed(const QString& username) {
    for (RoomUser& member : Members()) {
        if (member.IsNamed(username))
            return &member;
    }
    return nullptr;
}

void RoomState::PutMember(const RoomUser& member) {
    TakeMember(member.Username);
    if (RoomUser* sitter = MemberAt(member.IdInRoom))
        *sitter = member;
    else
        (Seats::IsModerator(member.IdInRoom) ? gods : users).append(member);
}

std::optional<RoomUser> RoomState::TakeMember(const QString& username) {
    const RoomUser* found = MemberNamed(username);
    if (!found)
        return std::nullopt;
    const RoomUser member = *found;
    (Seats::IsModerator(member.IdInRoom) ? gods : users).removeOne(member);
    return member;
}

} // namespace Dravelin
