#pragma once

#include "localserver/competitions/CompetitionDesk.h"

namespace Dravelin::Local {

class GameServers;
class PrizeLedger;
class ResultsService;

/// Makes the rooms of the one official event that is open to everybody, and tells of their games. They cost nothing.
class OfficialRooms : public QObject {
public:
    explicit OfficialRooms(Services& services);

private:
    using Answer = CompetitionDesk::Answer;

    /// A request for a room, and its first answer.
    struct Creation {
        QUuid request;
        int userId = 0;
        /// Null when it was refused.
        QUuid room;
        QString code;

        RECORD(request, userId, room, code)
    };

    Answer Create(const Account& sender, const LobbyRequest& request);
    Answer Check(const Account& sender, const LobbyRequest& request) const;
    Answer AnswerOf(const Creation& creation) const;
    bool IsOfficial(const QUuid& room) const;

    Services& m_services;
    GameServers& m_games;
    ResultsService& m_results;
    QList<Creation> m_creations;
};

} // namespace Dravelin::Local
