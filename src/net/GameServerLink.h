#pragma once

#include "net/profile/ClientProfileState.h"
#include "protocol/messages/Dialect.h"
#include "transport/link/Link.h"

namespace Dravelin {

class NetworkManager;

/// What the lobby link and the room link share: the dialect, the hello and login, and the client profile exchange.
/// The network manager owns both.
class GameServerLink : public Link {
    Q_OBJECT

public:
    ClientProfileState ClientProfiles;
    /// What the player reads when the server says "done", or refuses. It does not say what, so both are about what was
    /// sent last, and whatever is sent next clears them.
    QString doneNotice;
    QString refusalNotice;

    /// Sends nothing before the login is accepted, and reports no failure.
    virtual void SendAsyncFrame(const QString& message);
    /// Sends at once, or as soon as the login of the present connection is accepted if that is still awaited.
    void SendOnceAccepted(const QString& message);
    /// Handles one message as if it had just arrived.
    void Do(QStringView message);
    /// Asks for the client profiles again, after the player's own has changed.
    void RefreshClientProfile();

protected:
    GameServerLink(const char* area, NetworkManager& network, QString address, int port, QString username);

    void OnConnected() override { m_untilAccepted.clear(); }
    /// False for a message that this link does not know or cannot read.
    virtual bool Handle(const RoomMessage& message) = 0;
    virtual bool UsesZiveProtocol() const { return false; }
    virtual void OnAccepted(int accessType) = 0;
    /// The link has ended.
    virtual void OnRefused(const QString& notice) = 0;
    void OnUnreachable() final;
    /// The server says "no permission" or "failed", without naming the request.
    virtual void OnRequestRejected(const QString& notice) = 0;
    virtual void OnProfilesChanged() {}

    NetworkManager& m_network;
    const QString m_username;

private:
    void OnMessage(QStringView message) final { Do(message); }
    bool HandleShared(const RoomMessage& message);
    void ReceiveLoginResult(int result, int accessType);
    void SayHello();
    void Refuse(const QString& notice);
    void RejectRequest(const QString& usualNotice);
    void SendProfilePacket(QStringView kind);
    bool ReceiveProfilePacket(QStringView encoded);

    /// The token that the present connection signed in with.
    QString m_token;
    bool m_toldClanChange = false;
    QStringList m_untilAccepted;
};

} // namespace Dravelin
