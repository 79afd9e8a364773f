#pragma once

#include "localserver/rooms/Room.h"
#include "scenarios/settings/ScenarioRoomSettingsDraft.h"

namespace Dravelin::Local {

/// What is set in one room, which owns it: its scenario's settings, and what its owner has changed in them. The clocks
/// are the room's own.
class RoomSettings : public QObject {
    Q_OBJECT

public:
    explicit RoomSettings(Room& room);
    static RoomSettings& Of(const Room& room) { return *room.findChild<RoomSettings*>(); }

    /// Only for what the room's scenario lists.
    int Number(const QString& key) { return Current().NumberValue(key); }
    bool Rule(const QString& key) { return Current().RuleValue(key); }

    void SendTo(Peer& peer) { peer.Send(Current().BuildMessage()); }

private:
    using Draft = NewScenariosClient::ScenarioRoomSettingsDraft;

    /// Begins anew when the room has another scenario.
    Draft& Current();
    /// False when the scenario does not allow it.
    bool Change(const QString& encoded);

    Room& m_room;
    Draft m_draft;
};

} // namespace Dravelin::Local
