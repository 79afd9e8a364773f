#pragma once

#include "core/Record.h"
#include "protocol/rooms/GameKinds.h"

/// What those who run a room can have done, as a RoomManagementRequest names it.
namespace Dravelin::RoomAction {

inline constexpr auto GetState = "state.get";

// In the lobby.
inline constexpr auto SetBackground = "background.set";
inline constexpr auto SetChair = "chair.set";
inline constexpr auto SetPin = "pin.set";
inline constexpr auto LockHands = "hand.lock";
inline constexpr auto HideMessages = "hide-messages.set";
inline constexpr auto LimitWatching = "hide-live.set";
inline constexpr auto ShuffleSeats = "seats.random.set";
inline constexpr auto MoveSeat = "seat.move";
inline constexpr auto TransferOwnership = "creator.transfer";

// In the running game, whose state tells which of them it allows.
inline constexpr auto Pause = "game.pause";
inline constexpr auto Resume = "game.resume";
inline constexpr auto AddTime = "game.time.add";
inline constexpr auto SubtractTime = "game.time.subtract";
inline constexpr auto SkipTurn = "game.turn.skip";
inline constexpr auto SkipSection = "game.section.skip";
inline constexpr auto EndPhase = "game.phase.next";
inline constexpr auto RemovePlayer = "game.remove";
inline constexpr auto RestorePlayer = "game.restore";
/// The player is out at the end of the coming night.
inline constexpr auto KillAtNight = "game.kill-night.add";
inline constexpr auto SpareAtNight = "game.kill-night.remove";
/// For one more day.
inline constexpr auto AddAbilityBan = "game.ability.add-day";
inline constexpr auto LiftAbilityBan = "game.ability.clear";
/// For one more day.
inline constexpr auto AddVoteBan = "game.vote.add-day";
inline constexpr auto LiftVoteBan = "game.vote.clear";

} // namespace Dravelin::RoomAction

/// What a room's server and those who run the room say to each other, in the envelope of InteractionCodec. The server
/// decides: a command names the revision that it was decided on, and changes nothing until the next state says so.
namespace Dravelin::RoomManagement {

inline constexpr qsizetype MaximumCommandBytes = 8'192;
inline constexpr qsizetype MaximumStateBytes = 48'000;

struct RoomManagementRequest {
    int Version = 1;
    /// New for every command. A repeated one gets its first receipt again.
    QUuid RequestId;
    QUuid RoomId;
    qint64 ExpectedRevision = 0;
    QString Action;
    std::optional<int> TargetSeat;
    std::optional<QString> TargetUsername;
    std::optional<int> BackgroundId;
    std::optional<bool> Enabled;
    std::optional<QString> Text;
    std::optional<int> Value;
    /// The next three belong to the actions on a running game.
    std::optional<QUuid> GameId;
    std::optional<qint64> WindowId;
    std::optional<qint64> ExpectedGameRevision;

    RECORD(Version | Within(1, 1), RequestId | Filled(), RoomId, ExpectedRevision, Action, TargetSeat, TargetUsername,
           BackgroundId, Enabled, Text, Value, GameId, WindowId, ExpectedGameRevision)
};

struct RoomManagementReceipt {
    int Version = 1;
    QUuid RequestId;
    bool Accepted = false;
    /// Why it was refused.
    QString Code;
    qint64 Revision = 0;

    RECORD(Version | Within(1, 1), RequestId, Accepted, Code, Revision)
};

/// What one seat may not do in the running game.
struct RoomPlayerManagementState {
    int Seat = 0;
    int AbilityDays = 0;
    int VoteDays = 0;
    /// The player is out at the end of the coming night.
    bool KillNightPending = false;

    bool operator==(const RoomPlayerManagementState&) const = default;
    RECORD(Seat | Within(0, Seats::PlayerCount - 1), AbilityDays | AtLeast(0), VoteDays | AtLeast(0), KillNightPending)
};

struct RoomManagementGameState {
    bool SelfAbilitiesBlocked = false;
    /// Without it, the game decides.
    std::optional<bool> SelfChallengeRequestAllowed;
    bool SelfVotesBlocked = false;
    /// The kinds of command that stay allowed, whatever is blocked.
    QStringList SelfCommonActions;
    QUuid GameId;
    qint64 Revision = 0;
    int Day = 0;
    QString Phase;
    QString Section;
    std::optional<qint64> WindowId;
    int TotalMs = 0;
    int RemainingMs = 0;
    bool ClockPaused = false;
    bool IsFinished = false;
    QStringList AllowedActions;
    QList<RoomPlayerManagementState> Limits;

    std::string_view Contradiction() const {
        return RemainingMs > TotalMs ? "has more time left than it began with" : "";
    }
    RECORD(SelfAbilitiesBlocked, SelfChallengeRequestAllowed, SelfVotesBlocked,
           SelfCommonActions | UpTo(64) | Each(UpTo(64)), GameId | Present() | Filled(), Revision | AtLeast(0), Day,
           Phase, Section, WindowId | AtLeast(1), TotalMs | AtLeast(0), RemainingMs | AtLeast(0), ClockPaused,
           IsFinished, AllowedActions | UpTo(32),
           Limits | UpTo(Seats::PlayerCount) | Distinct(&RoomPlayerManagementState::Seat))
};

struct RoomDirectoryMetadata {
    /// "friendly", "public" or "official".
    QString CompetitionKind = QStringLiteral("friendly");
    QUuid RoomId;
    int RoomNameId = -1;
    bool IsClan = false;
    std::optional<int> ClanId;

    RECORD(CompetitionKind, RoomId | Present() | Filled(), RoomNameId, IsClan, ClanId)
};

struct RoomBackgroundDescriptor {
    int Id = 0;
    QString Name;

    RECORD(Id, Name)
};

struct RoomManagementNotice {
    /// Each is shown once.
    QUuid Id;
    QString Text;
    int RemainingMs = 0;

    RECORD(Id | Present() | Filled(), Text | Present() | UpTo(8192), RemainingMs | Within(0, 3000))
};

enum class StateKind { Room, Access, Directory };
constexpr std::array<std::string_view, 3> NamesOf(StateKind) {
    return {"room", "access", "directory"};
}

/// A room as its server shows it to one viewer; or only what that viewer may do; or one page of the rooms there are.
struct RoomManagementState {
    static constexpr qsizetype LongestPin = 72;

    int Version = 1;
    /// Rises with every state on one connection.
    qint64 Sequence = 0;
    StateKind Kind = StateKind::Room;
    QUuid RoomId;
    qint64 Revision = 0;
    /// "lobby" or "game".
    QString Phase;
    int AccessType = 0;
    QString Username;
    std::optional<int> SelfClanId;
    /// The game can be managed by these commands.
    bool SharedKernel = false;
    bool CanManageLobby = false;
    std::optional<bool> CanKickFromLobby;
    /// 1 offers chairs, privacy and the moving of seats.
    int LobbyControlsVersion = 0;
    bool CanManagePrivacy = false;
    bool CanMoveSeats = false;
    bool HideMessages = false;
    /// The lowest access type that may watch; 0 is everybody.
    int MinAccTypeViewrGame = 0;
    bool RandomSeat = false;
    int ChairIndex = 0;
    QList<int> ChairIndices;
    bool CanManageGame = false;
    bool CanListenPublic = false;
    bool CanListenFull = false;
    int BackgroundId = 0;
    QList<RoomBackgroundDescriptor> Backgrounds;
    bool HandUpLocked = false;
    QString PinnedMessage;
    QString CreatorUsername;
    QString CreatorDisplayName;
    int RoomNameId = -1;
    bool IsClan = false;
    std::optional<int> ClanId;
    /// The next four are for the directory.
    QList<RoomDirectoryMetadata> Rooms;
    QUuid DirectoryId;
    int PageIndex = 0;
    int PageCount = 1;
    std::optional<RoomManagementGameState> Game;
    std::optional<RoomManagementNotice> Notice;

    std::string_view Contradiction() const;
    RECORD(Version | Within(1, 1), Sequence | Present() | AtLeast(1), Kind, RoomId, Revision | AtLeast(0), Phase,
           AccessType | Within(0, 100), Username, SelfClanId, SharedKernel, CanManageLobby, CanKickFromLobby,
           LobbyControlsVersion, CanManagePrivacy, CanMoveSeats, HideMessages, MinAccTypeViewrGame, RandomSeat,
           ChairIndex, ChairIndices | OrDefault(), CanManageGame, CanListenPublic, CanListenFull, BackgroundId,
           Backgrounds | UpTo(2048), HandUpLocked, PinnedMessage | UpTo(8192), CreatorUsername, CreatorDisplayName,
           RoomNameId, IsClan, ClanId, Rooms, DirectoryId, PageIndex, PageCount, Game, Notice)
};

} // namespace Dravelin::RoomManagement
