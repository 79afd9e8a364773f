#pragma once

#include "core/Record.h"

namespace Dravelin {

/// How an account presents itself, as the server vouches for it.
struct ClientProfile {
    QString Username;
    /// -1 outside a seat.
    int IdInRoom = -1;
    int AvatarId = 0;
    int FrameId = 0;
    int TombstoneId = 0;
    int HandId = 0;
    int MicrophoneId = 0;
    int ClanId = -1;
    /// A title that the managers gave; mostly empty.
    QString AdminGiftName;

    bool operator==(const ClientProfile&) const = default;
    RECORD(Username, IdInRoom, AvatarId, FrameId, TombstoneId, HandId, MicrophoneId, ClanId, AdminGiftName)
};

/// The one field of a client profile message, in the LobbyWire envelope. The client says "hello" once its login is
/// accepted and "refresh" when its profile has changed; the server answers each, and any change, with "state".
struct ClientProfilePacket {
    static constexpr QStringView KnownProtocol = u"client-profile-v1";
    static constexpr QStringView Hello = u"hello";
    static constexpr QStringView Refresh = u"refresh";
    static constexpr QStringView State = u"state";

    QString Protocol;
    QString Kind;
    /// From the client: the server is to read the account's clan again.
    bool ClanChanged = false;
    std::optional<ClientProfile> Self;
    /// On a room link: everybody on a seat.
    QList<ClientProfile> Members;

    static ClientProfilePacket Of(QStringView kind) {
        return {.Protocol = KnownProtocol.toString(), .Kind = kind.toString()};
    }

    RECORD(Protocol, Kind, ClanChanged, Self, Members)
};

} // namespace Dravelin
