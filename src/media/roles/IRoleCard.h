#pragma once

#include <QString>

#include <optional>

class QQuickItem;

namespace Dravelin {

/// What RoomRoleImages must know of the player card it sits on.
class IRoleCard {
public:
    struct Member {
        int seat = -1;
        QString username;
        bool operator==(const Member&) const = default;
    };

    virtual ~IRoleCard() = default;

    /// Whose role the card is showing. None while it shows no role, has no member, or is not the board's card for its
    /// seat.
    virtual std::optional<Member> RevealedMember() const = 0;
    /// The image, left or right, on which the card now shows roles.
    virtual QQuickItem* RoleImage() const = 0;
};

} // namespace Dravelin
