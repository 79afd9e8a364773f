#pragma once

#include "core/Time.h"
#include "localserver/management/RoomDesk.h"

namespace Dravelin::Local {

class GameServers;
class Services;

/// Gives every room its desk, and the lobby's visitors the directory of rooms. Rooms with the older voice have none, as
/// on a server without room management.
class ManagementService : public QObject {
public:
    explicit ManagementService(Services& services);

    /// Null for a room without one.
    RoomDesk* DeskOf(const Room& room) const { return m_desks.value(&room); }

private:
    void TellDirectory();
    void TellDirectory(Peer& peer);

    GameServers& m_servers;
    QHash<const Room*, RoomDesk*> m_desks;
    QUuid m_directory = QUuid::createUuid();
    QHash<const Peer*, qint64> m_sequences;
    Timer m_change;
};

} // namespace Dravelin::Local
