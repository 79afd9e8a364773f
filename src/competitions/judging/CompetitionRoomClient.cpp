#include "competitions/judging/CompetitionRoomClient.h"

namespace Dravelin::Competitions {

namespace {

Task<Json> DataOf(Task<LobbyReply> asked) {
    const LobbyReply reply = co_await asked;
    if (reply.Code != "Ok" || !reply.Data.is_object())
        throw ServiceFailure({ApiErrorKind::Rejected, reply.Code});
    co_return reply.Data;
}

} // namespace

Task<Json> CompetitionRoomClient::Send(RoomConnection& room, const QString& operation, const Json& body,
                                       const ResultsContext& owner) const {
    return DataOf(m_channel.Send({.link = &room,
                                  .account = owner,
                                  .request = {.RequestId = QUuid::createUuid(),
                                              .Operation = operation,
                                              .RoomId = room.roomDetail.roomIdentity,
                                              .Body = body},
                                  .seconds = AnswerSeconds}));
}

} // namespace Dravelin::Competitions
