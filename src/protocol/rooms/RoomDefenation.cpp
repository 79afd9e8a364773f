#include "protocol/rooms/RoomDefenation.h"

#include "protocol/messages/Fields.h"

namespace Dravelin {
namespace {

constexpr char16_t Separator = u'|';

void VisitInWireOrder(auto& room, auto&& visit) {
    [&](auto&... fields) {
        (visit(fields), ...);
    }(room.name, room.id, room.IsPublic, room.MaxUser, room.userCount, room.Adress, room.TcpPort, room.CreatorUsername,
      room.SenarioIndex, room.CreatorDisplayname, room.UdpSenderPort, room.UdpReciverPort, room.gameType, room.phase,
      room.roomIdentity, room.RoomLocationIndex, room.ChairIndex, room.score, room.totalGame, room.displayName,
      room.raviindex, room.BlueSign);
}

} // namespace

std::optional<RoomDefenation> RoomDefenation::Parse(QStringView text) {
    Fields fields;
    const QStringView first = SplitFields(text, Separator, fields);
    fields.insert(fields.cbegin(), first);
    if (!FitsShape(fields, "tibnntptntiinntiiiitib"))
        return std::nullopt;

    RoomDefenation room;
    qsizetype next = 0;
    VisitInWireOrder(room, [&]<class T>(T& value) {
        const QStringView field = fields[next++];
        if constexpr (std::is_same_v<T, QString>)
            value = field.toString();
        else if constexpr (std::is_same_v<T, QUuid>)
            value = QUuid::fromString(field);
        else if constexpr (std::is_same_v<T, bool>)
            value = *ParseFlag(field);
        else
            value = T(*ParseInteger(field));
    });
    if (room.gameType > GameType::MatchMaker || room.phase > Phase::Resault)
        return std::nullopt;
    return room;
}

QString RoomDefenation::ToText() const {
    QString text;
    VisitInWireOrder(*this, [&]<class T>(const T& value) {
        if constexpr (std::is_same_v<T, QUuid>)
            AppendField(text, Separator, GuidText(value));
        else if constexpr (std::is_enum_v<T>)
            AppendField(text, Separator, int(value));
        else
            AppendField(text, Separator, value);
    });
    return text.sliced(1);
}

RoomDetails RoomDefenation::ToDetails() const {
    return {.id = id,
            .name = name,
            .CreatorUsername = CreatorUsername,
            .CreatorDisplayname = CreatorDisplayname,
            .gameType = gameType,
            .SenarioIndex = SenarioIndex,
            .phase = phase,
            .MaxUser = MaxUser,
            .CurUser = userCount,
            .IsPublic = IsPublic,
            .IP = Adress,
            .Port = TcpPort,
            .UdpSenderPort = UdpSenderPort,
            .UdpReciverPort = UdpReciverPort,
            .roomIdentity = roomIdentity,
            .roomLocationIndex = RoomLocationIndex,
            .roomChairIndex = ChairIndex,
            .Score = score,
            .GameCount = totalGame,
            .displayName = displayName,
            .RaviIndex = raviindex,
            .BlueTick = BlueSign};
}

} // namespace Dravelin
