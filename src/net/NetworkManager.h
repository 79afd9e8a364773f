#pragma once

#include "core/Question.h"
#include "engine/scene/Component.h"
#include "net/Neighbours.h"
#include "net/NetworkEvents.h"
#include "net/RoomConnection.h"
#include "net/RoomState.h"
#include "net/ServerConnection.h"
#include "protocol/messages/Message.h"
#include "protocol/messages/MessageGame.h"
#include "protocol/records/ServerModel.h"
#include "protocol/records/TalkTime.h"
#include "protocol/rooms/RoomDefenation.h"
#include "voice/capture/SharedVoiceControlScope.h"

namespace Dravelin {

struct ConfirmWords;

/// Owns the lobby link and the room link, what they have learnt, and the application's main-thread queue. The main
/// scene holds the one instance. Main thread only, except for the queue.
class NetworkManager : public Component, public RoomState {
    Q_OBJECT
    SCENE_INSTANCE(NetworkManager, instance)

public:
    static constexpr double PingSeconds = 5;

    NetworkManager() { resetFilterRoom(); }

    LobbyEvents* const lobbyEvents = new LobbyEvents(this);
    RoomEvents* const roomEvents = new RoomEvents(this);
    GameEvents* const gameEvents = new GameEvents(this);
    Neighbours neighbours;

    /// Absent while there is none.
    QPointer<ServerConnection> serverConnection;
    QPointer<RoomConnection> roomConnection;

    bool isRuning = false;
    GameType gameType = GameType::CustomRoom;
    Phase phase = Phase::lobby;
    /// The room's scenario: a GameMode, or the id of a newer one.
    int gameMode = GameMode::Takavar;
    int RaviIndex = 0;
    QString PasswordRoom;
    TalkTime talkTime;

    ServerModel serverModel;
    QString ServerAddress;
    int ServerPort = 0;
    /// The type that the servers last reported for this account.
    std::optional<int> AccType;
    /// All rooms of the lobby server, in its order.
    QList<RoomDefenation> rooms;
    /// The identities of the rooms that the player has made.
    QSet<QUuid> OwnRooms() const;
    QList<int> filterRoomBySenarioIndexs;
    QString filterRoomByNameRoom;

    /// Fills the avatar, frame and tombstone of the player's member record when the room gave no client profile; false
    /// while they are not known. Without it the account's own avatar is sent.
    Question<bool(RoomUser& self)> roomSelfAppearance{true};

    /// The panel of the room's present phase. Leaving the room hides it.
    QPointer<QQuickItem> CurentPhaseUI;
    void SetBaseUI(QQuickItem* phaseUI) { CurentPhaseUI = phaseUI; }
    /// Makes `phaseUI` the current panel and shows it, in place of the one before.
    void ShowPhaseUI(QQuickItem* phaseUI);

    /// Drained once a frame.
    ActionQueue QueueMainThread;
    /// From any thread.
    void AddToMainThread(Action action) { QueueMainThread.Add(SharedVoiceControlScope::Wrap(std::move(action))); }

    /// -1 without a seat or a room.
    int MyIdInRoom() const { return roomConnection ? roomConnection->MyIDInRoom : Seats::None; }
    bool isJoined() const { return roomConnection && roomConnection->isJoinned; }
    /// The room has accepted the login on the present connection: what is sent now goes out.
    bool IsRoomLinkUp() const { return roomConnection && roomConnection->isAuthenticated; }
    LinkState LobbyState() const { return serverConnection ? serverConnection->State() : LinkState::Ended; }

    /// Gives up any room, resets the filters, marks the manager running and, for custom rooms, opens the lobby link.
    void start();
    void end();
    void resetFilterRoom();
    void RefreshRooms();
    /// Sends a message of Message::CreateMessageCreateRoom and shows the loader until the answer.
    void SendCreateRoom(const QString& message);
    /// Asks for confirmation first.
    void DeleteRoom(const QUuid& roomIdentity);
    void SearchUser(const QString& username, const QString& displayName);

    void ConnectToRoom(GameType type, RoomDetails room);
    /// Connects straight into a running game as a viewer. Its loader goes after 7 seconds, whatever becomes of the
    /// link.
    void WatchGame(const RoomDetails& room);
    /// Asks whether the player wants to return to an interrupted game, if there is one.
    void OfferLastGame();
    /// Offers it again after an attempt in vain, unless the backend says that it is over. A room that is gone cannot.
    void OfferUnreachedGame();
    /// Connects to that game and takes the player's place again.
    Q_INVOKABLE void BackToLastGame();
    void JoinRoom(int roomId, const QString& password);
    void JoinAsViewer(int roomId, const QString& password);
    /// Leaves the room for the room list or, without a lobby link, for the main page.
    Q_INVOKABLE void LeftRoom();
    void LeftRoomAndEndServer();
    Q_INVOKABLE void ShutDownNetworkManager(bool showMainGamePanel, bool ShowCurentPhaseUi);

    /// Sends on the room link, or shows the usual notice and answers false while it is down. `doneNotice` is what the
    /// player reads when the room says that it is done, `refusalNotice` when it refuses; without one, the usual.
    bool SendToRoom(const QString& message, const QString& doneNotice = {}, const QString& refusalNotice = {});
    bool SendGameCommand(const QString& command);
    /// Sends a line of the room chat. False when nothing was sent: an empty line, a forbidden word, no place in the
    /// room, a chat block, or no link.
    bool SendTextMessage(const QString& line);
    void SendMicState(bool isOpen);
    /// Asks for confirmation first.
    Q_INVOKABLE void SendStartGame();
    void DoChangeSenario(int id);
    void ShowPeersConnected();
    Q_INVOKABLE void PauseGame() { SetPaused(true); }
    Q_INVOKABLE void ResumeGame() { SetPaused(false); }

    /// The player waits until EndWait, or until it is clear that no answer will come.
    void BeginWait(Deadline::Answer answer = Deadline::Answer::AtOnce);
    void EndWait();

signals:
    /// A link or a request has something to say to the player.
    void told(const QString& notice, float seconds = 3);
    /// While the player waits for an answer, nothing else can be done.
    void waitChanged(bool isWaiting);
    /// The last step of a shutdown; the quick match ends its link on it.
    void shutDown();

protected:
    void OnCreated() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    void OpenRoomLink(RoomDetails room, RoomConnection::Purpose purpose, const QString& password);
    void EndRoomLink();
    void EndLobbyLink();
    /// False when the link is down, which the player is told.
    bool Send(GameServerLink* link, const QString& message);
    void SendWithReceipt(GameServerLink* link, const QString& message);
    /// The answer counts only for the link that the question was about.
    void SendAfterConfirmation(GameServerLink* link, const QString& message, const ConfirmWords& question);
    /// Whether a join or watch request with this password can go out now; if not, the player is told why.
    bool CanAskToEnter(const QString& password);
    bool MayChangeScenario() const;
    /// Why a line of the player's would be refused, or empty.
    QString ChatLock() const;
    void SetPaused(bool isPaused);

    Deadline m_answerDeadline;
    Timer m_loaderLimit;
    double m_lastPing = 0;
};

} // namespace Dravelin
