#pragma once

#include "competitions/judging/CompetitionRecords.h"
#include "competitions/judging/CompetitionRoomClient.h"
#include "core/Scope.h"
#include "core/Throttle.h"
#include "results/report/JudgingNeighbour.h"

namespace Dravelin::Competitions {

/// Follows the competition that is played in the room of one account, and keeps the results of its games.
class RoomCompetition : public QObject {
    Q_OBJECT

public:
    static constexpr qsizetype MostResults = 8;

    explicit RoomCompetition(const ResultsContext& account) : m_account(account) {}

    /// Called each frame. `areStarted`: the lobby server lets competitions begin.
    void Follow(bool areStarted);
    void Receive(const RoomConnection& room, const QString& packet);
    /// Lets the room know that this user's sheet is final.
    void TellFinal(QUuid competition, QUuid game);
    /// None until the room has told all of it.
    std::optional<Results::LocalResult> ResultOf(QUuid game) const;

signals:
    /// Its judges may begin. `left` is cancelled when the player is in another room, or his link has dropped.
    void roundOpened(const JudgeInvitation& round, const CancellationToken& left);
    void judged(QUuid game);
    void prizesPaid();
    void resultArrived(QUuid game);

private:
    bool IsBoundTo(const RoomConnection* room) const;
    void Bind(RoomConnection* room);
    bool IsInRoom() const;
    Task<Json> Ask(const QString& operation, const Json& body = Json::object()) const;
    Task<> ReadStage();
    void Observe(const Json& data);
    Task<> ReadResult();

    ResultsContext m_account;
    CompetitionRoomClient m_client;
    /// What was learnt holds for one connection to the room.
    QPointer<RoomConnection> m_room;
    qint64 m_epoch = 0;
    LoadScope m_bindings;
    std::optional<Scope> m_binding;
    /// The room's identity, and that of the game that is played in it.
    QUuid m_game;
    /// Null until it is known.
    QUuid m_competition;
    bool m_isCompetition = true;
    bool m_isPaid = false;
    bool m_isReadingStage = false;
    bool m_isReadingResult = false;
    Throttle m_nextStage{2};
    /// Oldest first.
    QList<Results::LocalResult> m_results;
};

} // namespace Dravelin::Competitions
