#pragma once

#include "localserver/rooms/FrameServer.h"
#include "localserver/rooms/GameServers.h"
#include "protocol/records/Clan.h"

namespace Dravelin::Local {

/// Tells of the messages on a clan's board at once. Whoever has signed in subscribes to clans by their ids.
class ClanChat : public FrameServer {
public:
    /// Asked again for every message.
    using Permission = std::function<bool(const LoginData& reader, int clanId)>;

    ClanChat(const GameServers& games, Permission mayRead, quint16 port)
        : FrameServer(port), m_games(games), m_mayRead(std::move(mayRead)) {}

    void TellAdded(const ClanMessage& message);
    void TellDeleted(int clanId, int messageId);

protected:
    void OnOpened(Peer& peer) override;
    void OnMessage(Peer& peer, const QString& message) override;
    void OnClosed(Peer& peer) override { m_clans.remove(&peer); }

private:
    void Tell(int clanId, const QString& message);

    const GameServers& m_games;
    Permission m_mayRead;
    /// The ids that each peer has subscribed to.
    QHash<const Peer*, QStringList> m_clans;
};

} // namespace Dravelin::Local
