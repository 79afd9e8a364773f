#include "localserver/clans/ClanChat.h"

namespace Dravelin::Local {

namespace {

const QString Header = "~*!%";

QString Compose(const QString& code, const QStringList& fields = {}) {
    return Header + code + '^' + fields.join('^');
}

} // namespace

void ClanChat::OnOpened(Peer& peer) {
    peer.Send(Compose("cnn"));
}

void ClanChat::OnMessage(Peer& peer, const QString& message) {
    const QStringList fields = message.split('^');
    if (fields.size() >= 3 && fields[0] == Header + "ath") {
        peer.account = m_accounts.Authenticate(fields[1], fields[2]);
        peer.Send(Compose(
            "are", {peer.account ? "1" : "-1", QString::number(peer.account ? peer.account->profile.AccType : 0)}));
    } else if (fields.size() == 2 && fields[0] == Header + "sub" && peer.account) {
        m_clans[&peer] = fields[1].split(',');
        peer.Send(Compose("dok"));
    }
}

void ClanChat::TellAdded(const ClanMessage& message) {
    // Only the text, which is the last field, may hold a separator.
    Tell(message.ClanID, "msg",
         {QString(message.DisplayName).remove('^'), QString::number(message.UserID), message.Avatar,
          QString::number(message.Id), message.MessageDate.toString(Qt::ISODateWithMs), message.Message});
}

void ClanChat::TellDeleted(int clanId, int messageId) {
    Tell(clanId, "del", {QString::number(messageId)});
}

void ClanChat::Tell(int clanId, const QString& code, const QStringList& fields) {
    const QString room = QString::number(clanId);
    for (Peer* peer : Peers()) {
        if (peer->account && m_clans.value(peer).contains(room) && m_mayRead(peer->account->profile, clanId))
            peer->Send(Compose(code, QStringList{room} + fields));
    }
}

} // namespace Dravelin::Local
