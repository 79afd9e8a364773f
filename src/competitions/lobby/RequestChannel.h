#pragma once

#include "net/GameServerLink.h"
#include "protocol/rooms/LobbyWire.h"
#include "services/hub/ResultsClient.h"

namespace Dravelin::Competitions {

/// Requests to the lobby server or to a room ("pcq") and their replies ("pca"), which come in any order. A reply counts
/// only on the link and for the account of its request. Whoever owns the channel calls `Cancel` when the link drops,
/// also if it comes back. Main thread only.
class RequestChannel {
public:
    struct Call {
        QPointer<GameServerLink> link;
        /// The account for which it is asked.
        std::optional<ResultsContext> account;
        LobbyRequest request;
        double seconds = 0;
    };

    explicit RequestChannel(qsizetype mostRequests) : m_waiting(std::make_shared<Waiting>()), m_most(mostRequests) {}
    ~RequestChannel() { Cancel(); }
    RequestChannel(const RequestChannel&) = delete;
    RequestChannel& operator=(const RequestChannel&) = delete;

    /// Fails with "NotConnected" or "Busy" before anything is sent; with "Pending" when no reply came in time, and with
    /// "SessionChanged" when it came too late to count. Then the server may have acted all the same.
    Task<LobbyReply> Send(Call call, CancellationToken ct = {}) const { return Send(m_waiting, m_most, call, ct); }
    /// False when the reply belongs to none of the requests.
    bool Receive(const GameServerLink& link, const LobbyReply& reply) const;
    /// Ends all requests with OperationCancelled.
    void Cancel() const;
    qsizetype Count() const { return m_waiting->size(); }

private:
    struct Request {
        QUuid id;
        QString operation;
        QPointer<GameServerLink> link;
        ResultsContext account;
        Completion<LobbyReply> reply;

        bool IsCurrent() const { return link && link->isAuthenticated && account.IsCurrent(); }
    };
    using Waiting = QList<std::shared_ptr<const Request>>;

    static Task<LobbyReply> Send(std::shared_ptr<Waiting> waiting, qsizetype most, Call call, CancellationToken ct);

    /// Requests that were given up outlive the channel.
    std::shared_ptr<Waiting> m_waiting;
    qsizetype m_most;
};

} // namespace Dravelin::Competitions
