/*
 * Pushes news of board messages to open connections. A peer is greeted, signs in, and then
 * subscribes with a comma-separated list of clan ids; a subscription before that is ignored, and a
 * later one replaces the list. TellAdded and TellDeleted only build the text and leave the choice
 * of receivers to Tell.
 */
#include "localserver/clans/ClanChat.h"

#include "protocol/clans/MessageBR.h"

namespace Dravelin::Local {

using enum MessageBR::MessageType;

void ClanChat::OnOpened(Peer& peer) {
    peer.Send(MessageBR::Grammar().Create(ConnectedToServer));
}

void ClanChat::OnMessage(Peer& peer, const QString& text) {
    const auto message = MessageBR::Grammar().Parse(text, Sender::Client);
    if (message.type == authentication) {
        peer.account = m_games.Accounts().Authenticate(message.Text(0), message.Text(1));
        peer.Send(MessageBR::Grammar().Create(authenticationResualt, peer.account ? 1 : -1,
                                              peer.account ? peer.account->profile.AccType : 0));
    } else if (message.type == Subscribe && peer.account) {
        m_clans[&peer] = message.Text(0).split(',');
        if (!m_games.isStrict)
            peer.Send(MessageBR::Grammar().Create(DoOK));
    }
}

void ClanChat::TellAdded(const ClanMessage& message) {
    Tell(message.ClanID, MessageBR::WriteMessage(message));
}

void ClanChat::TellDeleted(int clanId, int messageId) {
    Tell(clanId, MessageBR::Grammar().Create(DeleteMessage, clanId, messageId));
}

void ClanChat::Tell(int clanId, const QString& message) {
    for (Peer* peer : Peers()) {
        // The permission is asked last, because it needs a signed-in account. Somebody who loses
        // the right to read stops receiving without a new subscription.
        if (peer->account && m_clans.value(peer).contains(QString::number(clanId)) &&
            m_mayRead(peer->account->profile, clanId))
            peer->Send(message);
    }
}

} // namespace Dravelin::Local
