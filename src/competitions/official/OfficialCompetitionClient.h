#pragma once

#include "competitions/lobby/RememberedOperation.h"
#include "core/Task.h"
#include "protocol/rooms/LobbyWire.h"
#include "services/hub/ResultsClient.h"

namespace Dravelin::Competitions {

class OfficialPanel;
class PublicLobbyBridge;

/// A request for the room of an official event, with what its answer must fit.
struct PendingCreation {
    QUuid RequestId;
    int ServerId = 0;
    int UserId = 0;
    int CompetitionId = 0;
    LobbyDefinition Definition;

    RECORD(RequestId | Filled(), ServerId, UserId, CompetitionId | AtLeast(1), Definition)

    bool IsOf(int server, int user) const { return ServerId == server && UserId == user; }
    std::string_view Contradiction() const { return Definition.PasswordHash ? "" : "has no password hash"; }
};

/// Makes the rooms of official events, one at a time, and opens the events' rankings. A creation is sent once; while
/// its answer is missing, also after a restart, the server is asked what became of it. The bridge owns it.
class OfficialCompetitionClient {
public:
    static constexpr double CheckPause = 15;

    explicit OfficialCompetitionClient(PublicLobbyBridge& bridge) : m_bridge(bridge) {}

    const std::optional<PendingCreation>& Pending() const { return m_pending.Get(); }
    bool HasPending() const { return m_pending.Exists(); }

    /// Lets the player choose an event.
    void Configure();
    void Create();
    /// Asks what became of the pending creation, and tells the player.
    void CheckPending();

    /// An event's ranking, and whether the result of this game counts for it.
    void OpenResult(const ResultsContext& account, const QUuid& game, int competition);
    /// Opens the ranking of the event whose room's lobby the player sits in.
    void OpenRoomsEvent();

    void Bind(int server, int user);
    void Release();
    /// Checks the pending creation from time to time.
    void Follow();
    /// Takes what the lobby server says of the player's room, which is an official one. True once its event is known.
    bool ObserveRoom(const QUuid& room, const Json& record);

    static QString Error(const QString& code);

private:
    struct OfficialRoom {
        QUuid id;
        int competition = 0;
        QString title;
    };

    Task<> CreateAsync();
    Task<> CheckAsync();
    /// Throws unless this is the room that was asked for.
    void Confirm(const PendingCreation& creation, const Json& answer);
    void Forget(const PendingCreation& creation);
    OfficialPanel& Window() const;

    PublicLobbyBridge& m_bridge;
    RememberedOperation<PendingCreation> m_pending{"Zentar.Official.Pending.v1."};
    /// The event of the next room, or 0.
    int m_selected = 0;
    /// Remembered after its game, for the results.
    std::optional<OfficialRoom> m_room;
    bool m_isBusy = false;
    double m_nextCheck = 0;
};

} // namespace Dravelin::Competitions
