#pragma once

#include "competitions/lobby/RequestChannel.h"
#include "net/RoomConnection.h"

namespace Dravelin::Competitions {

/// What competitions ask a room. Whoever owns it calls `Clear` when the room's link drops.
class CompetitionRoomClient {
public:
    static constexpr qsizetype MostRequests = 4;
    static constexpr double AnswerSeconds = 8;

    /// The data of the reply. Throws a ServiceFailure with the room's code when it refuses, and another std::exception
    /// when its reply does not come or does not count any more.
    Task<Json> Send(RoomConnection& room, const QString& operation, const Json& body,
                    const ResultsContext& owner) const;
    /// False when the reply belongs to none of the requests.
    bool Receive(const RoomConnection& room, const LobbyReply& reply) const { return m_channel.Receive(room, reply); }
    void Clear() const { m_channel.Cancel(); }

private:
    RequestChannel m_channel{MostRequests};
};

} // namespace Dravelin::Competitions
