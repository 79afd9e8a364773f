#pragma once

#include "engine/scene/Component.h"
#include "management/DirectoryPages.h"
#include "net/Neighbours.h"

Q_MOC_INCLUDE("interaction/feedback/InteractionMessageView.h")

namespace Dravelin::NewScenariosClient {
class InteractionMessageView;
}

namespace Dravelin {
class NetworkManager;
struct RoomUser;
} // namespace Dravelin

namespace Dravelin::RoomManagementClient {

using RoomManagement::RoomManagementGameState;
using RoomManagement::RoomManagementNotice;
using RoomManagement::RoomManagementState;

/// The client's side of room management. The room's server decides and tells each viewer its state; this holds the last
/// one, answers from it what the player may do, and sends commands, one at a time. A command changes nothing until the
/// next state says so. Main thread only.
///
/// Following the links lies in RoomManagementClientBridge.cpp, the commands in ManagementCommands.cpp, and the
/// questions in ManagementGates.cpp.
class RoomManagementClientBridge : public Component, public RoomManagementNeighbour {
    Q_OBJECT
    SCENE_INSTANCE(RoomManagementClientBridge, Active)
    /// Shows what the room tells everybody at the table.
    REFERENCE(Dravelin::NewScenariosClient::InteractionMessageView, publicNotice)
    Q_PROPERTY(bool canLobby READ MayManageLobby NOTIFY published)
    Q_PROPERTY(bool hasLobbyControls READ HasLobbyControls NOTIFY published)
    Q_PROPERTY(bool canManagePrivacy READ CanManagePrivacy NOTIFY published)
    Q_PROPERTY(bool canTransferOwnership READ CanTransferOwnership NOTIFY published)
    Q_PROPERTY(bool canGame READ CanGame NOTIFY published)
    /// What may be done to the running game now.
    Q_PROPERTY(QStringList allowedActions READ AllowedActions NOTIFY published)
    Q_PROPERTY(bool hasDirectory READ HasDirectory NOTIFY published)
    /// A command waits for its receipt.
    Q_PROPERTY(bool isBusy READ IsBusy NOTIFY published)
    Q_PROPERTY(bool isHandUpLocked READ IsHandUpLocked NOTIFY published)
    /// For everybody in the lobby; empty when there is none.
    Q_PROPERTY(QString pinnedMessage READ PinnedMessage NOTIFY published)

public:
    /// What a command carries besides its name.
    struct Arguments {
        std::optional<int> seat;
        std::optional<QString> username;
        std::optional<int> background;
        std::optional<bool> enabled;
        std::optional<QString> text;
        std::optional<int> value;
    };

    static constexpr double ResendSeconds = 4;
    static constexpr double GiveUpSeconds = 8;
    static constexpr int MostSends = 3;

    // What the links tell.
    void BeginBase(ServerConnection& lobby) override;
    void ReceiveBase(ServerConnection& lobby, const QString& payload) override;
    void BeginRoom(RoomConnection& room) override;
    void ReceiveRoom(RoomConnection& room, const QString& payload) override;
    void ReceiveReceipt(RoomConnection& room, const QString& payload) override;
    void LeaveRoom(RoomConnection& room) override;

    // Commands. False when it cannot be sent now, or is not the player's to give.
    bool Send(const QString& action, const Arguments& arguments);
    bool Send(const QString& action, std::optional<int> seat) override { return Send(action, Arguments{.seat = seat}); }
    bool ChangeLobbySeat(int source, int destination, const QString& username) override;

    // Questions. Each is answered from the state at this moment, and with no by default.

    /// None without a live link to the room.
    const RoomManagementState* Current() const override { return IsLive() && m_state ? &*m_state : nullptr; }
    bool IsOnSharedKernel(const QUuid& room) const override { return !room.isNull() && room == m_kernelRoom; }
    std::optional<bool> CanLobby() const override;
    std::optional<bool> CanSwitch() const override { return HasLobbyControls() ? CanLobby() : std::nullopt; }
    std::optional<bool> CanListen(bool publicOnly) const override;
    std::optional<bool> CanMoveSeats() const override;
    std::optional<bool> MayKickLobbyMember(int seat, const QString& username) const override;
    bool MayManageLobby() const { return CanLobby().value_or(false); }
    bool HasLobbyControls() const;
    bool CanManagePrivacy() const;
    bool CanTransferOwnership() const;
    bool CanGame() const override;
    QStringList AllowedActions() const {
        return CanGame() && m_state->Game ? m_state->Game->AllowedActions : QStringList();
    }
    bool Allowed(const QString& action) const override { return AllowedActions().contains(action); }
    bool ModeratorSkipBlocked() const override;
    bool PlayerReactionsBlocked() const override;
    bool BlocksLobbyHandUp(const QString& message) const override;
    bool BlocksGameCommand(const QString& command) const override;
    bool Blocks(MessageGameType type) const override;
    /// The player is in a classic game on the shared kernel, which rules on the older commands.
    bool IsPilotGame() const;
    /// What the game's clock has left by now.
    int RemainingMs() const;
    bool IsBusy() const { return !m_pending.isEmpty(); }
    bool IsHandUpLocked() const;
    QString PinnedMessage() const;
    /// The member on that seat, if it has that name.
    const RoomUser* LobbyRecipient(std::optional<int> seat, const QString& username) const;

    bool HasDirectory() const { return m_isDirectoryReady && !m_account.isEmpty(); }
    std::optional<QList<int>> Sorted(const QList<RoomDefenation>& rooms) const override;
    QString CompetitionKindFor(const QUuid& room) const override;
    RoomSortMode SortMode() const;
    void SetSortMode(RoomSortMode mode);

signals:
    /// The room does not carry out this command, and the player has been told so.
    void refused(const QString& action);

protected:
    void OnCreated() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    struct Pending {
        QString wire;
        QString action;
        double sent = 0;
        int attempts = 1;
    };

    NetworkManager& Network() const;
    bool IsLive() const;
    const RoomManagementState* InPhase(const QString& phase) const;
    const RoomManagementGameState* Game() const;

    /// Takes over who the viewer is. Throws when the state is for another account.
    void ApplyAccess(const RoomManagementState& state);
    void ReceiveAccess(const RoomManagementState& state);
    void Accept(RoomManagementState state);
    void ShowLook();
    void TellPermissions();
    void ShowDueNotice();
    void ForgetRoom();
    bool MayGive(const QString& action) const;
    void Resend();
    void AskForState();

    QPointer<ServerConnection> m_lobby;
    qint64 m_lobbySequence = 0;
    DirectoryPages m_pages;
    RoomDirectory m_directory;
    bool m_isDirectoryReady = false;
    QString m_account;
    int m_clan = 0;
    quint32 m_randomSeed = 0;

    QPointer<RoomConnection> m_room;
    qint64 m_roomSequence = 0;
    std::optional<RoomManagementState> m_state;
    /// When the state came.
    double m_receivedAt = 0;
    qint64 m_stateEpoch = 0;
    /// The state's access type lets its holder hand any room over.
    bool m_isAdministrator = false;
    /// The room that last ruled on who may throw members out. Its silence after that means no.
    QUuid m_roomWithKickRule;
    /// The room whose last state was one of the shared kernel.
    QUuid m_kernelRoom;
    QUuid m_visitedRoom;
    bool m_wasLive = false;

    QMap<QUuid, Pending> m_pending;

    std::optional<RoomManagementNotice> m_notice;
    double m_noticeEnd = 0;
    QUuid m_noticeRoom;
    /// Oldest first.
    QList<QUuid> m_seenNotices;
};

} // namespace Dravelin::RoomManagementClient
