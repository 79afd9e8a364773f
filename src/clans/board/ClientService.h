#pragma once

#include "protocol/clans/MessageBR.h"
#include "transport/link/Link.h"

namespace Dravelin::Clans {

/// The live link to one clan's board, for the account that is signed in when it is made. It keeps trying until it is
/// destroyed.
class ClientService : public Link {
    Q_OBJECT

public:
    static constexpr double RetrySeconds = 5;
    /// After so long the subscription counts as made, also by a server that confirms none, unless the sign-in was
    /// answered with another result than 1.
    static constexpr double ConfirmationSeconds = 5;

    ClientService(int clanId, QObject* parent);

    /// The server tells of every change.
    bool IsSubscribed() const { return isAuthenticated && !m_next.IsRunning(); }

signals:
    void subscribed();
    void received(const Dravelin::ClanMessage& message);
    void deleted(int messageId);

private:
    void OnMessage(QStringView text) override;
    void OnDropped(bool) override { TryLater(); }
    void OnUnreachable() override { TryLater(); }
    void TryLater();
    void OnSubscribed();

    const int m_clan;
    const QString m_username;
    const QString m_token;
    /// The end of the wait for a confirmation, or the next attempt.
    Timer m_next;
};

} // namespace Dravelin::Clans
