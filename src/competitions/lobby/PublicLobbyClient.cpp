#include "competitions/lobby/PublicLobbyClient.h"

#include "competitions/lobby/MoneyOperations.h"
#include "net/NetworkManager.h"
#include "transport/link/Deadline.h"

namespace Dravelin::Competitions {

namespace {

double PatienceWith(const QString& operation) {
    if (operation == "capabilities")
        return PublicLobbyClient::CapabilitiesSeconds;
    // These hold back the player's input, or all other calls that move gems. What became of them can be asked later.
    static const QSet<QString> awaited{PendingMoney::Create, PendingMoney::EditCommit, PendingMoney::CancelPreparation,
                                       "official-create"};
    return awaited.contains(operation) ? Deadline::Seconds : PublicLobbyClient::AnswerSeconds;
}

} // namespace

Task<LobbyReply> PublicLobbyClient::Send(QString operation, Json body, std::optional<QUuid> room,
                                         std::optional<QUuid> requestId, CancellationToken ct) const {
    const double seconds = PatienceWith(operation);
    return m_channel.Send({.link = NetworkManager::instance->serverConnection.data(),
                           .account = ResultsContext::ReadCurrent(),
                           .request = {.RequestId = requestId.value_or(QUuid::createUuid()),
                                       .Operation = std::move(operation),
                                       .RoomId = room,
                                       .Body = std::move(body)},
                           .seconds = seconds},
                          std::move(ct));
}

namespace {

Task<Json> RequireOf(Task<LobbyReply> reply) {
    co_return PublicLobbyClient::Require(co_await std::move(reply));
}

} // namespace

Task<Json> PublicLobbyClient::Ask(QString operation, Json body, std::optional<QUuid> room,
                                  std::optional<QUuid> requestId, CancellationToken ct) const {
    return RequireOf(Send(std::move(operation), std::move(body), room, requestId, std::move(ct)));
}

void PublicLobbyClient::Receive(const GameServerLink& link, const QString& encoded) const {
    try {
        const auto reply = LobbyWire::Decode<LobbyReply>(encoded);
        if (reply.Version == 1)
            m_channel.Receive(link, reply);
    } catch (const JsonError&) {
    }
}

Json PublicLobbyClient::Require(const LobbyReply& reply) {
    static const QSet<QString> successes{"Ok",       "Quoted",        "Created",         "Funded",    "RoomReady",
                                         "Refunded", "RefundPending", "CancelRequested", "Abandoned", "StartDeferred"};
    if (!reply.Data.is_object() || !successes.contains(reply.Code))
        throw std::runtime_error(reply.Code.isEmpty() ? "InvalidResponse" : reply.Code.toStdString());
    return reply.Data;
}

} // namespace Dravelin::Competitions
