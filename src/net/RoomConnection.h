#pragma once

#include "net/GameServerLink.h"
#include "net/Notices.h"
#include "net/RoomTerminationGate.h"
#include "protocol/rooms/RoomDetails.h"
#include "protocol/rooms/RoomUser.h"

#include <atomic>

namespace Dravelin {

/// The link to one room, from connecting to leaving. It keeps the manager's RoomState and tells the screens through
/// the manager's events. Its handlers lie by subject in the folder room/.
class RoomConnection : public GameServerLink {
    Q_OBJECT

public:
    using User = RoomUser;

    enum class Purpose { Lobby, BackToGame, Watch };

    /// The most that the states and receipts of a newer scenario may take up while they wait.
    static constexpr qsizetype MostInteractionBytes = 4 * 1024 * 1024;
    /// A room that gives the place back, but no snapshot for so long, has no game any more.
    static constexpr double SnapshotSeconds = 15;
    /// A game's first state may come before its start, by so much at most.
    static constexpr double StartSeconds = 5;
    /// So many questions in a row may stay without an answer before the player is told.
    static constexpr int MostUnanswered = 2;
    /// The link has tried to come back so often since the lobby stopped listing its room: the room is gone.
    static constexpr int MostVainReturns = 5;

    RoomConnection(NetworkManager& network, const RoomDetails& room, const QString& username, Purpose purpose);

    RoomDetails roomDetail;
    /// The player holds a seat; it stays true while a dropped link comes back.
    bool isJoinned = false;
    /// The link goes straight into a running game.
    const bool backToGameActivated;
    int MyIDInRoom = Seats::None;
    /// 100 or more once admitted as a viewer.
    int MyViewerId = Seats::None;
    int AccTypeLocal = 0;
    /// Set by the scenario feature when the room speaks the newer protocol.
    bool InteractionProtocol = false;
    RoomManagementClient::RoomTerminationGate terminalRoom;
    /// What the player is told when the room is removed before its game.
    QString removalNotice = Notices::RoomRemoved;
    /// Moves on with every connect, disconnect and end.
    std::atomic<qint64> InteractionConnectionEpoch = 0;

    /// The screens have shown this room: its lobby or its game.
    bool HasEntered() const { return m_entered; }
    /// There is no game any more to come back to.
    bool IsGameOver() const { return m_isGameOver; }
    /// The player has asked to watch this game, and is free to do something else until it shows.
    bool IsAwaited() const { return m_place == Place::Viewer && !m_entered; }

    void Start();
    /// Says goodbye, and never reconnects.
    void End();
    /// The same, but for a running game, which keeps the place of a player who may come back.
    void EndForNow();
    /// Ends the link for good and takes the player out of the room; nothing when `expectedRoom` names another room.
    void TerminateRoom(const std::optional<QUuid>& expectedRoom, const QString& notice);

    void SendAsyncFrame(const QString& message) override;
    void SendAsyncFrameGameMessage(const QString& command);
    void SendMicOpen();
    void SendMicClose();
    /// Is called every PingSeconds while the player has a place. Notices when the room does not answer any more.
    void KeepAlive();
    /// The state of the game has come, and the wait for it ends.
    void TakeSnapshot(bool isGameOver);
    /// The lobby has got a state of a game. Unless the game's start follows, the player is told that it was missed, or
    /// comes into the running game if it was lost with the link.
    void AwaitStart();
    /// False while the player's own member record cannot be built yet.
    bool SendJoin(int roomId, const QString& password);
    void SendWatch(int roomId, const QString& password);

    /// Queues an action for the next frame; it runs only if this is still the same connection of the current link.
    void EnqueueClientAction(Action action);

    /// Whether a message can change who may speak.
    static bool IsVoiceControl(const RoomMessage& message);

private:
    enum class Place { None, Seat, Viewer };

    void OnConnected() override;
    void OnAccepted(int accessType) override;
    void OnRefused(const QString& notice) override;
    void OnRequestRejected(const QString& notice) override;
    void OnDropped(bool wasAccepted) override;
    void OnProfilesChanged() override;
    bool UsesZiveProtocol() const override;
    TcpChannel::Inspector MakeInspector() override;
    void OnHeldMessage(QStringView message, const std::shared_ptr<void>& hold) override;
    bool Handle(const RoomMessage& message) override;
    void EndSilently();
    void EndSilence();
    void RetireConnection();
    /// In that phase, if one is given.
    bool IsListed(std::optional<Phase> phase = {}) const;
    void EndIfRoomIsGone();
    /// Every signal may end the link, after which a handler must leave the manager alone.
    bool IsCurrent() const;
    bool IsOwnName(QStringView username) const { return username.compare(m_username, Qt::CaseInsensitive) == 0; }

    // room/Seating.cpp: the player's own place.
    bool HandleSeating(const RoomMessage& message);
    /// False when the appearance is only the account's avatar, because the owned items are not known yet.
    bool FillOwnMemberRecord(User& self) const;
    void Request(Place place, int roomId, const QString& password);
    void ReceiveJoinAccepted(int seat);
    void ReceiveJoinFailed(const QString& reason);
    void ReceiveViewerId(int viewerId);
    void ReceiveBan(int hours, const QString& reason);
    void TakeSeat(int seat);
    void Expel(const QString& notice);

    // room/Members.cpp
    bool HandleMembers(const RoomMessage& message);
    bool ReceiveMemberList(const QString& json);
    bool ReceiveMember(const QString& json);
    void RemoveMember(const QString& username);

    // room/Table.cpp: chat, reactions, microphones and the moderators' switches.
    bool HandleTalk(const RoomMessage& message);
    bool HandleControls(const RoomMessage& message);
    void SetMicrophone(int id, bool isOpen);
    void SetMicrophoneRight(int id, bool isAllowed);
    bool ChangeVoiceGroup(const RoomMessage& message);
    void ChangeScenario(int scenario);

    // room/Game.cpp
    bool HandleGame(const RoomMessage& message);
    bool ReceiveGameStart(const QString& rolesJson);
    void TakeRole(int role);
    void ResumeGameIfDue();
    /// A place was granted. If the room has a game, its members and its snapshot follow.
    void AwaitGame();
    bool ReceiveGameCommand(QStringView command);
    void EnterMissedGame();
    void RememberRoom();
    void RememberGame();
    void ForgetGame();

    // room/Features.cpp: what is only passed on to the neighbours.
    bool HandleFeatures(const RoomMessage& message);

    /// What the player has or asked for, and with which password; asked for again after a drop.
    Place m_place = Place::None;
    QString m_password;
    bool m_entered = false;
    bool m_wasDropped = false;
    /// The stored game, which may be offered again, is this room's.
    bool m_isRemembered = false;
    /// A place in a running game was granted; the game resumes once the members are known.
    bool m_resumesWithMembers = false;
    Timer m_snapshotLimit;
    Timer m_startLimit;
    /// The game has finished, or was over when the player came back to it.
    bool m_isGameOver = false;
    qint64 m_framesAtPing = 0;
    int m_quietPings = 0;
    /// The lobby listed the room when its link dropped.
    bool m_wasListed = false;
    int m_vainReturns = 0;
    QStringList m_spareParams;
};

} // namespace Dravelin
