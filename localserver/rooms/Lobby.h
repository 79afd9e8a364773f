#pragma once

#include "localserver/rooms/SignInServer.h"

namespace Dravelin::Local {

/// The local lobby server: it lists, makes and removes rooms, and looks up users. GameServers owns it.
class Lobby : public SignInServer {
    Q_OBJECT

public:
    Lobby(GameServers& servers, quint16 port) : SignInServer(servers, port) {}

    void BroadcastRooms();

private:
    void OnRequest(Peer& peer, const RoomMessage& request) override;
    QString RoomList() const;
    QString Create(Account& creator, const RoomMessage& request);
    MessageType Remove(const Account& asker, const QString& identity);
    QString Search(const QString& username, const QString& displayName) const;
};

} // namespace Dravelin::Local
