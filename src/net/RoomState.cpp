#include "net/RoomState.h"

namespace Dravelin {

namespace {

/// With its markup. Emoji without end would take seconds to lay out, on each page that shows the name.
constexpr qsizetype LongestName = 300;

} // namespace

RoomUser* RoomState::MemberAt(int seat) {
    QList<RoomUser>& members = Seats::IsModerator(seat) ? gods : users;
    const auto found = std::ranges::find(members, seat, &RoomUser::IdInRoom);
    return found != members.end() ? &*found : nullptr;
}

RoomUser* RoomState::MemberNamed(const QString& username) {
    for (QList<RoomUser>* members : {&users, &gods}) {
        for (RoomUser& member : *members) {
            if (member.IsNamed(username))
                return &member;
        }
    }
    return nullptr;
}

void RoomState::PutMember(const RoomUser& member) {
    TakeMember(member.Username);
    RoomUser shown = member;
    shown.DisplayName.truncate(LongestName);
    shown.GroupName.truncate(LongestName);
    if (RoomUser* sitter = MemberAt(member.IdInRoom))
        *sitter = shown;
    else
        (Seats::IsModerator(member.IdInRoom) ? gods : users).append(shown);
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
