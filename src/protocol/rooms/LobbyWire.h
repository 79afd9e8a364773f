#pragma once

#include "protocol/messages/JsonEnvelope.h"
#include "protocol/messages/WireJson.h"

namespace Dravelin {

/// The envelope of the public lobby, competition, reaction and client profile packets.
class LobbyWire {
public:
    static constexpr qsizetype MaxBytes = 24'000;

    template <class T>
    static QString Encode(const T& value) {
        return Envelope.Seal(ToJson(value));
    }
    /// Refuses repeated and unknown members, comments, and anything after the object.
    template <class T>
    static T Decode(QStringView encoded) {
        return FromJson<T>(Envelope.Open(encoded), Binding::Exact);
    }

private:
    static constexpr JsonEnvelope Envelope{MaxBytes, "Public lobby packet too large.", "Invalid public lobby packet."};
};

struct LobbyRequest {
    int Version = 1;
    QUuid RequestId;
    QString Operation;
    std::optional<QUuid> RoomId;
    Json Body = Json::object();

    RECORD(Version, RequestId, Operation, RoomId, Body)
};

struct LobbyReply {
    int Version = 0;
    QUuid RequestId;
    QString Operation;
    QString Code;
    /// An object, or null.
    Json Data;

    RECORD(Version, RequestId, Operation, Code, Data)
};

/// The definition of a competition room.
struct LobbyDefinition {
    QString RoomName;
    int RoomId = 0;
    bool IsClan = false;
    int ScenarioId = 0;
    int PlayerCount = 0;
    int Background = 0;
    int Chair = 0;
    int Narrator = 0;
    bool RandomSeats = false;
    bool HideMessages = false;
    bool HideViewing = false;
    bool IsPublic = true;
    std::optional<QString> PasswordHash;
    QMap<QString, int> TimingMs;

    RECORD(RoomName, RoomId, IsClan, ScenarioId, PlayerCount, Background, Chair, Narrator, RandomSeats, HideMessages,
           HideViewing, IsPublic, PasswordHash, TimingMs)
};

} // namespace Dravelin
