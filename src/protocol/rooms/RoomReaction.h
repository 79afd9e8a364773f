#pragma once

#include "protocol/rooms/LobbyWire.h"

namespace Dravelin {

/// The one field of a sticker message, in the LobbyWire envelope. The client says "capabilities" and "send"; the server
/// answers the first with the same, the second with "receipt", and tells everybody in the room by "event".
struct RoomReactionPacket {
    int Version = 1;
    QUuid RequestId;
    QUuid RoomId;
    QUuid EventId;
    QString Operation;
    /// "Ok", or what became of a sticker: "Pending", "Sent", "NotOwned", "RateLimited", "NotAllowed".
    std::optional<QString> Code;
    /// The sticker, by its key in asset delivery.
    std::optional<QString> MemberKey;
    /// The user name of who sent it.
    std::optional<QString> Sender;
    int PackId = 0;
    int Seat = -1;
    /// The room takes stickers.
    bool Supported = false;

    RECORD(Version | Within(1, 1), RequestId | Filled(), RoomId | Filled(), EventId, Operation | UpTo(24),
           Code | UpTo(40), MemberKey | UpTo(96), Sender | UpTo(120), PackId, Seat, Supported)
};

class RoomReactionWire {
public:
    static constexpr qsizetype MaxLength = 4096;

    static QString Encode(const RoomReactionPacket& packet) { return LobbyWire::Encode(packet); }
    /// Throws a JsonError.
    static RoomReactionPacket Decode(QStringView encoded) {
        if (encoded.isEmpty() || encoded.size() > MaxLength)
            throw JsonError("Invalid room reaction size.");
        return LobbyWire::Decode<RoomReactionPacket>(encoded);
    }
};

} // namespace Dravelin
