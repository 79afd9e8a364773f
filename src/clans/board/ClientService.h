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

    ClientService(int clanId, QObject* parent);

signals:
    /// The link is accepted: from now on the server tells of every change.
    void subscribed();
    void received(const Dravelin::ClanMessage& message);
    void deleted(int messageId);

private:
    void OnMessage(QStringView text) override;
    void OnDropped(bool) override { TryLater(); }
    void OnUnreachable() override { TryLater(); }
    void TryLater();

    const int m_clan;
    const QString m_username;
    const QString m_token;
    Timer m_retry;
};

} // namespace Dravelin::Clans
