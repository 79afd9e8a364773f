#pragma once

#include "localserver/rooms/MessageServer.h"

namespace Dravelin {
struct RoomDefenation;
}

namespace Dravelin::Local {

class Room;
struct RoomPlan;

/// The local lobby server: it lists, makes and removes rooms, and looks up users. GameServers owns it.
class Lobby : public MessageServer {
    Q_OBJECT

public:
    enum CreateResult { Created = 1, NameInUse = -1, NotPossible = -2, TooManyRooms = -3, NameNotApproved = -4 };

    Lobby(GameServers& servers, quint16 port) : MessageServer(servers, port) {}

    void BroadcastRooms();
    /// Whether the creator can have a room of that name now.
    CreateResult MayOpen(const Account& creator, int nameId) const;
    /// What the room's background and chair cost.
    int PriceOfDesign(const RoomDefenation& room) const;
    /// A room of a person's, into which simulated members come.
    Room& Open(const RoomPlan& plan);

private:
    void OnRequest(Peer& peer, const RoomMessage& request) override;
    QString RoomList() const;
    QString Create(Account& creator, const RoomMessage& request);
    MessageType Remove(const Account& asker, const QString& identity);
    QString Search(const QString& username, const QString& displayName) const;
};

} // namespace Dravelin::Local
