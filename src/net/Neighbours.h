#pragma once

#include "protocol/messages/MessageType.h"

#include <QStringList>

#include <functional>
#include <memory>
#include <optional>

// What the links tell, and ask of, the features above them that have no signals in NetworkEvents.h. Each class behaves
// as if its feature did not exist; a feature derives from it and the main scene puts it into Neighbours. All calls
// come on the main thread in the order of arrival, unless one says otherwise.

namespace Dravelin::RoomManagement {
struct RoomManagementState;
}

namespace Dravelin {

class RoomConnection;
class ServerConnection;
struct RoomDefenation;

class VoiceNeighbour {
public:
    virtual ~VoiceNeighbour() = default;

    virtual void BaseConnected(ServerConnection&) {}
    virtual void BaseAuthenticated(ServerConnection&) {}
    virtual void BaseCapabilities(ServerConnection&, const QString& /*payload*/) {}

    virtual void RoomConnected(RoomConnection&) {}
    virtual void RoomAuthenticated(RoomConnection&) {}
    virtual void RoomCapabilities(RoomConnection&, const QString& /*payload*/) {}
    virtual void RoomSession(RoomConnection&, const QString& /*payload*/) {}
    virtual void HandleListenToRoom2Reply(RoomConnection&, const QStringList& /*fields*/) {}
    virtual void StartRoomAudio(RoomConnection&, int /*seat*/) {}
    virtual void StopRoomAudio(RoomConnection&) {}
    /// Always comes before the link's epoch moves on.
    virtual void RetireRoom(RoomConnection&) {}
    virtual void AudienceChanged(RoomConnection&) {}
    virtual void TryHandleMicrophoneClose(RoomConnection&, int /*seat*/, bool /*isEcho*/) {}
    virtual bool OwnsRoomAudio(const RoomConnection&) const { return false; }

    /// Is called on the I/O thread as soon as a message that can change microphone rights has arrived. What it returns
    /// is kept until all that came of the message was run or discarded.
    using CaptureHold = std::function<std::shared_ptr<void>()>;
    /// Asked when a connection is opened. None when no message needs to be held.
    virtual CaptureHold HoldCaptureForRoomMessage() { return {}; }
    /// Such a message could not be dealt with, or what it queued was discarded.
    virtual void CaptureControlFailed(RoomConnection&) {}
};

/// The newer scenarios. Their names and roles need no neighbour: ScenarioCatalogState::Combined() has them.
class ScenarioNeighbour {
public:
    virtual ~ScenarioNeighbour() = default;

    virtual bool CanAdvertiseInteractions() const { return false; }
    virtual bool UseZiveRoomProtocol(const RoomConnection&) const { return false; }

    virtual void BeginBaseConnection(ServerConnection&) {}
    virtual void ReceiveBaseCapabilities(ServerConnection&, const QString& /*payload*/) {}

    virtual void BeginRoomConnection(RoomConnection&) {}
    virtual void RoomDisconnected(RoomConnection&) {}
    virtual void LeaveRoom(RoomConnection&) {}
    virtual void ReceiveRoomCapabilities(RoomConnection&, const QString& /*payload*/) {}
    virtual void ReceiveRoomSettings(RoomConnection&, const QString& /*payload*/) {}
    virtual void NotifyRoomSettingsRejected(RoomConnection&) {}
    /// The board of a game has come into sight.
    virtual void GamePanelReady(RoomConnection&) {}
    virtual void ApplyMicrophonePermission(RoomConnection&, bool /*isAllowed*/) {}
    /// A state or a receipt. After an unreadable one the link is dropped, and starts over.
    virtual void ReceiveGame(RoomConnection&, MessageGameType, const QString& /*payload*/) {}
    virtual void ReceiveLegacyAuxiliary(RoomConnection&, MessageGameType, const QStringList& /*Params*/) {}

    /// The present room plays a newer scenario. The classic screens then send none of their own commands: their
    /// gestures come here, and the player is told what was refused.
    virtual bool NewProtocolRoom() const { return false; }
    /// It is night in that game.
    virtual bool IsNight() const { return false; }
    /// That game does not wait for the role cards any more.
    virtual bool IsPastReveal() const { return false; }
    virtual void SubmitOrdinaryVote() {}
    virtual void SubmitChallengeRequest() {}
    /// Opens what the room offers under that ability, with `target` as the first choice. False without such an offer.
    virtual bool ActivateAbility(const QString& /*ability*/, std::optional<int> /*target*/, bool /*showError*/) {
        return false;
    }
    virtual void SubmitSkip() {}
    /// Gives a ControlCommand.
    virtual void SubmitControl(const QString& /*control*/, std::optional<int> /*target*/,
                               const std::optional<QString>& /*choice*/) {}

    virtual bool MayDisplaySpeaker(int /*seat*/) const { return true; }
    /// Asks the room or the lobby for a scenario's roles and settings. They come into the catalogue.
    virtual void RequestScenarioDetails(int /*scenario*/) {}
};

class RoomManagementNeighbour {
public:
    virtual ~RoomManagementNeighbour() = default;

    virtual void BeginBase(ServerConnection&) {}
    virtual void ReceiveBase(ServerConnection&, const QString& /*state*/) {}
    virtual void BeginRoom(RoomConnection&) {}
    virtual void ReceiveRoom(RoomConnection&, const QString& /*state*/) {}
    virtual void ReceiveReceipt(RoomConnection&, const QString& /*receipt*/) {}
    virtual void LeaveRoom(RoomConnection&) {}

    // What the player may do. By default nothing is allowed and nothing blocked, and where there is no ruling the
    // screen's own rules decide.

    /// What the room has said last, or none.
    virtual const RoomManagement::RoomManagementState* Current() const { return nullptr; }
    /// By what the room has said last, also when the link to it is lost or has only just come back.
    virtual bool IsOnSharedKernel(const QUuid& /*room*/) const { return false; }
    /// False when it cannot be sent now.
    virtual bool Send(const QString& /*action*/, std::optional<int> /*seat*/) { return false; }
    virtual std::optional<bool> CanLobby() const { return std::nullopt; }
    /// The same right, where it also rules over the room's older switches.
    virtual std::optional<bool> CanSwitch() const { return std::nullopt; }
    /// Whether the administrator may listen without a place in the room: to the talk that all may hear, or to all of
    /// it.
    virtual std::optional<bool> CanListen(bool /*publicOnly*/) const { return std::nullopt; }
    virtual std::optional<bool> CanMoveSeats() const { return std::nullopt; }
    virtual bool ChangeLobbySeat(int /*source*/, int /*destination*/, const QString& /*username*/) { return false; }
    virtual std::optional<bool> MayKickLobbyMember(int /*seat*/, const QString& /*username*/) const {
        return std::nullopt;
    }
    /// The player may moderate the running game; the actions that are allowed now are named.
    virtual bool CanGame() const { return false; }
    virtual bool Allowed(const QString& /*action*/) const { return false; }
    virtual bool ModeratorSkipBlocked() const { return false; }
    virtual bool PlayerReactionsBlocked() const { return false; }
    virtual bool BlocksLobbyHandUp(const QString& /*message*/) const { return false; }
    virtual bool BlocksGameCommand(const QString& /*command*/) const { return false; }
    virtual bool Blocks(MessageGameType /*command*/) const { return false; }

    /// The places in `rooms`, in the order that the player has chosen. None without the lobby's directory.
    virtual std::optional<QList<int>> Sorted(const QList<RoomDefenation>& /*rooms*/) const { return std::nullopt; }
    /// "friendly", "public" or "official".
    virtual QString CompetitionKindFor(const QUuid& /*room*/) const { return QStringLiteral("friendly"); }
};

class StickerNeighbour {
public:
    virtual ~StickerNeighbour() = default;

    virtual void Receive(RoomConnection&, qint64 /*epoch*/, const QString& /*packet*/) {}
};

class CompetitionNeighbour {
public:
    virtual ~CompetitionNeighbour() = default;

    virtual bool SupportsNewChairs() const { return false; }
    /// The page on which a room is made has worked out the price of an ordinary one anew.
    virtual void BaseCostChanged() {}
    /// True when a competition is being made instead of an ordinary room.
    virtual bool InterceptCreate() { return false; }
    virtual void Receive(ServerConnection&, const QString& /*packet*/) {}
    virtual void Receive(RoomConnection&, qint64 /*epoch*/, const QString& /*packet*/) {}
};

/// None of them is ever null.
struct Neighbours {
    std::shared_ptr<VoiceNeighbour> voice = std::make_shared<VoiceNeighbour>();
    std::shared_ptr<ScenarioNeighbour> scenarios = std::make_shared<ScenarioNeighbour>();
    std::shared_ptr<RoomManagementNeighbour> management = std::make_shared<RoomManagementNeighbour>();
    std::shared_ptr<StickerNeighbour> stickers = std::make_shared<StickerNeighbour>();
    std::shared_ptr<CompetitionNeighbour> competitions = std::make_shared<CompetitionNeighbour>();
};

} // namespace Dravelin
