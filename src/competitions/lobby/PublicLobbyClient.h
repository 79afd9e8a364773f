#pragma once

#include "competitions/lobby/RequestChannel.h"

namespace Dravelin::Competitions {

/// What competitions ask the lobby server. Whatever fails throws a std::exception whose text is a code for the player's
/// notice: one of the channel's, or the server's.
class PublicLobbyClient {
public:
    static constexpr qsizetype MostRequests = 8;
    static constexpr double CapabilitiesSeconds = 5;
    static constexpr double AnswerSeconds = 45;

    /// Without a request id it gets a new one.
    Task<LobbyReply> Send(QString operation, Json body, std::optional<QUuid> room = {},
                          std::optional<QUuid> requestId = {}, CancellationToken ct = {}) const;
    /// Sends an operation whose codes need no telling apart: gives what `Require` lets through.
    Task<Json> Ask(QString operation, Json body, std::optional<QUuid> room = {}, std::optional<QUuid> requestId = {},
                   CancellationToken ct = {}) const;

    /// Passes over whatever is no reply to a request.
    void Receive(const GameServerLink& link, const QString& encoded) const;
    void Cancel() const { m_channel.Cancel(); }
    qsizetype Count() const { return m_channel.Count(); }

    /// The data of a reply that says yes.
    static Json Require(const LobbyReply& reply);

private:
    RequestChannel m_channel{MostRequests};
};

} // namespace Dravelin::Competitions
